import { useState } from 'react';
import { NumberField, ThemedText } from '@/components/ui';

/** How many questions are picked, and about how much they make. */
export function ChosenSum({ count }: { count: number }) {
  const [score, setScore] = useState(2);
  return (
    <>
      <NumberField label="每题分值" decimal least={0} value={score} onChange={setScore} />
      <ThemedText type="hint">
        已选 {count} 题 · 约 {Math.round(count * score * 100) / 100} 分
      </ThemedText>
    </>
  );
}
