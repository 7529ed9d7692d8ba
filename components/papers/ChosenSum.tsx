/*
 * Edits the one score that the picked questions share, and shows the count and points that sumOf
 * derives from the draft once the parent has stored it.
 */
import { NumberField, ThemedText } from '@/components/ui';
import { type PaperDraft, sumOf } from '@/lib/question-bank/compose';

type Props = { draft: PaperDraft; onChange: (score: number) => void };

/** How many questions are picked, and how much they make. */
export function ChosenSum({ draft, onChange }: Props) {
  const { count, points } = sumOf(draft);
  return (
    <>
      <NumberField label="每题分值" decimal least={0} value={draft.score} onChange={onChange} />
      <ThemedText type="hint">
        已选 {count} 题 · 约 {points} 分
      </ThemedText>
    </>
  );
}
