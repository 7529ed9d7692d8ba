import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { GenerateSheet } from '@/components/generation/GenerateSheet';
import { prepared } from '@/lib/ai-create/from-file';
import { generate } from '@/lib/generation/generate';
import { useStore } from '@/lib/store';

const KINDS = {
  flashcard: { kind: 'flashcard', label: '生成记忆卡', noun: '记忆卡', suffix: '记忆卡' },
  upload: { kind: 'quiz', label: '生成练习题', noun: '练习题', suffix: '出题' },
} as const;

/** Asks what exactly is to be made of the document that is ready. One that gets ready elsewhere waits. */
export function PreparedSheet() {
  const isInFront = useIsFocused();
  const [next] = useStore(prepared);
  // The last one still shows while its sheet is on its way out.
  const [document, show] = useState(next);
  if (next && next !== document) show(next);
  const { kind, label, ...words } = KINDS[document?.tab ?? 'flashcard'];
  const drop = () => prepared.set(prepared.get().filter((other) => other !== document));
  return (
    <GenerateSheet
      key={document?.number}
      visible={isInFront && Boolean(next)}
      actionKey={kind}
      actionLabel={label}
      pageImages={document?.content.pages_images?.filter(Boolean) ?? []}
      onClose={drop}
      onConfirm={(options) => {
        if (!document) return;
        const { id: source_content_id, folder_id } = document.content;
        const name = options.title.trim() || document.name;
        generate(kind, { ...words, name, source_content_id, folder_id: folder_id ?? undefined }, options);
      }}
    />
  );
}
