import { expect, test } from 'vitest';
import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import { categoryOptions, lastBank } from './my-banks';

const bank = (id: number, category_name?: string) => ({ id, title: `题库 ${id}`, category_name });
const banks = [bank(1, '法考'), bank(2), bank(3, ' 法考 '), bank(4, ''), bank(5, '公务员')];

test('categories are offered where there is something to tell apart', () => {
  expect(categoryOptions([...banks, bank(6)]).map(({ label, count }) => `${label} ${count}`)).toEqual([
    '全部 6',
    '法考 2',
    '其他 3',
    '公务员 1',
  ]);
  expect(categoryOptions(banks)).toEqual([]);
  expect(categoryOptions([1, 2, 3, 4, 5, 6].map((id) => bank(id)))).toEqual([]);
});

const NOON = Date.UTC(2025, 2, 6, 12);
const session = (bank_id: number, updated_at = '2025-03-06 12:00:00') =>
  ({ bank_id, updated_at, created_at: '2025-03-01T08:00:00Z' }) as RecentPracticeSession;

test.each([
  ['nothing was done', [], {}, undefined],
  ['practised, with others’ banks passed over', [session(9), session(3), session(1)], {}, [3, NOON]],
  ['practised, nobody knows when', [{ ...session(3, ''), created_at: '' }], {}, [3, 0]],
  ['only looked at', [session(9)], { 2: 5, 9: 99 }, [2, 5]],
  ['practised after it was looked at', [session(3)], { 2: NOON - 1 }, [3, NOON]],
  ['both at once', [session(3)], { 2: NOON }, [2, NOON]],
])('the bank to go on with: %s', (_, sessions, opened, expected) => {
  const last = lastBank(banks, sessions, opened);
  expect(last && [last.bank.id, last.time]).toEqual(expected);
});
