import type { ComposePaperRequest, ComposeRule } from '@/lib/api/test-papers';

/** A rule with a name of its own, so that the fields of others keep what is typed in them when it goes. */
export type DraftRule = ComposeRule & { key: number };

export const newRule = (others: DraftRule[] = []): DraftRule => ({
  key: Math.max(0, ...others.map(({ key }) => key)) + 1,
  question_type: '',
  difficulty: '',
  count: 5,
  score: 2,
});

export type PaperDraft = {
  mode: ComposePaperRequest['mode'];
  title: string;
  description: string;
  duration: number;
  rules: DraftRule[];
  chosen: number[];
  /** Of each question that was chosen. */
  score: number;
};

export const newDraft = (bankTitle: string): PaperDraft => ({
  mode: 'rules',
  title: `${bankTitle} - 试卷`,
  description: '',
  duration: 90,
  rules: [newRule()],
  chosen: [],
  score: 2,
});

/** How many questions a draft asks for, and what they give together. */
export function sumOf({ mode, rules, chosen, score }: PaperDraft) {
  const parts = mode === 'manual' ? [{ count: chosen.length, score }] : rules;
  const points = parts.reduce((sum, part) => sum + part.count * part.score, 0);
  return { count: parts.reduce((sum, part) => sum + part.count, 0), points: Math.round(points * 100) / 100 };
}

/** Why a draft can't be made a paper yet. */
export function missingIn({ title, mode, chosen }: PaperDraft) {
  if (!title.trim()) return '请填写试卷标题';
  return mode === 'manual' && !chosen.length ? '请至少勾选 1 道题' : null;
}

/** What the server is asked for; whatever was left open stays out. */
export function requestOf(draft: PaperDraft, bank_id: number): ComposePaperRequest {
  const about = {
    title: draft.title.trim(),
    description: draft.description.trim() || undefined,
    bank_id,
    duration_minutes: draft.duration || undefined,
    total_score: sumOf(draft).points || undefined,
  };
  if (draft.mode === 'manual')
    return { ...about, mode: 'manual', item_ids: [...draft.chosen].sort((one, other) => one - other) };
  const rules = draft.rules.map(({ key: _, question_type, difficulty, ...rule }) => ({
    ...rule,
    question_type: question_type || undefined,
    difficulty: difficulty || undefined,
  }));
  return { ...about, mode: 'rules', rules };
}
