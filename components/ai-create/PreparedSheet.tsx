import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { GenerateSheet } from '@/components/generation/GenerateSheet';
import { giveUp, makePrepared, type Prepared, prepared, underWay } from '@/lib/ai-create/from-file';
import { startCourse } from '@/lib/generation/from-document';
import { generate } from '@/lib/generation/generate';
import type { GenerateOptions } from '@/lib/generation/options';
import { useUndisturbed } from '@/lib/generation/use-undisturbed';
import { resolvedFormatKey } from '@/lib/library/formats';
import { useStore } from '@/lib/store';

const KINDS = {
  course: { kind: 'course', label: '生成课程' },
  flashcard: { kind: 'flashcard', label: '生成记忆卡', noun: '记忆卡', suffix: '记忆卡' },
  upload: { kind: 'quiz', label: '生成练习题', noun: '练习题', suffix: '出题' },
} as const;

/** Asks what exactly is to be made of the document that is ready. One that gets ready elsewhere waits. */
export function PreparedSheet() {
  const isInFront = useIsFocused();
  const documents = useStore(prepared);
  const next = documents.find(({ isStarting }) => !isStarting);
  useUndisturbed(useStore(underWay).length + documents.length > 0);
  // The last one still shows while its sheet is on its way out.
  const [document, show] = useState(next);
  if (next && next !== document) show(next);
  const { kind, label } = KINDS[document?.tab ?? 'flashcard'];
  return (
    <GenerateSheet
      key={document?.number}
      visible={isInFront && Boolean(next)}
      actionKey={kind}
      actionLabel={label}
      pageImages={document?.content.pages_images?.filter(Boolean) ?? []}
      format={document && resolvedFormatKey(document.content)}
      given={document?.given}
      onClose={() => document && giveUp(document)}
      onConfirm={(options) => document && makePrepared(document, options, () => begin(document, options))}
    />
  );
}

function begin({ tab, content, name: usual }: Prepared, options: GenerateOptions) {
  const name = options.title.trim() || usual;
  if (tab === 'course') return startCourse(content, name);
  const { kind, noun, suffix } = KINDS[tab];
  const { id: source_content_id, folder_id } = content;
  return generate(
    kind,
    { name, noun, suffix, source_content_id, folder_id: folder_id ?? undefined },
    options,
  );
}
