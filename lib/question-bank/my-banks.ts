import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import { getMyQuestionBanks, type QuestionBank } from '@/lib/api/question-banks';
import { grouped } from '@/lib/grouped';
import { toTheEnd } from '@/lib/load';
import { parseBackendTime } from '@/lib/time';
import { pickLastOpenedBankId, type QuestionBankOpenedMap } from './last-opened';

/** The bank that the learner was in last, and when. */
export type LastBank = { bank: QuestionBank; time: number };

export const allMyBanks = toTheEnd(getMyQuestionBanks.orThrow);

export const categoryOf = ({ category_name }: QuestionBank) => category_name?.trim() || '其他';

const WORTH_FILTERING = 5;

/** The categories to choose from, null for all; none where there is little to tell apart. */
export function categoryOptions(banks: QuestionBank[]) {
  const categories = grouped(banks, categoryOf);
  if (banks.length <= WORTH_FILTERING || categories.size < 2) return [];
  return [
    { value: null, label: '全部', count: banks.length },
    ...[...categories].map(([name, { length }]) => ({ value: name, label: name, count: length })),
  ];
}

const timeOf = (time: string) => parseBackendTime(time).getTime() || 0;
const practiceSessionTimeMs = ({ updated_at, created_at }: RecentPracticeSession) =>
  Math.max(timeOf(updated_at), timeOf(created_at));

/** Found by what the server knows of the learner's practice, or by what was opened on this device. */
export function lastBank(
  banks: QuestionBank[],
  sessions: RecentPracticeSession[],
  opened: QuestionBankOpenedMap,
): LastBank | undefined {
  const find = (id: number | string | null | undefined) =>
    banks.find((bank) => String(bank.id) === String(id));
  const session = sessions.find(({ bank_id }) => find(bank_id));
  const practised = { bank: find(session?.bank_id), time: session ? practiceSessionTimeMs(session) : 0 };
  const id = pickLastOpenedBankId(
    banks.map((bank) => bank.id),
    opened,
  );
  const seen = { bank: find(id), time: opened[id ?? ''] ?? 0 };
  const { bank, time } = seen.bank && seen.time >= practised.time ? seen : practised;
  return bank && { bank, time };
}
