import { beforeEach, vi } from 'vitest';
import { ApiError } from '@/lib/api/error';
import { type PracticeResumePayload, type PracticeSession, practiceApi } from '@/lib/api/practice-sessions';
import type { QuestionBankItem } from '@/lib/api/question-banks';

export const LOST = new ApiError('网络请求失败');

export const question = (id: number, more: Partial<QuestionBankItem> = {}): QuestionBankItem => ({
  id,
  bank_id: 7,
  question_type: 'single_choice',
  question: `<p>第 ${id} 题</p>`,
  options: [
    { label: 'A', text: '甲' },
    { label: 'B', text: '乙' },
    { label: 'C', text: '丙' },
  ],
  answer: 'A',
  ...more,
});

export const session = (more: Partial<PracticeSession> = {}): PracticeSession => ({
  session_id: 1,
  practice_mode: 'chapter',
  total_count: 3,
  duration_seconds: 9,
  ...more,
});

/** Stands in for the server's side of practice rounds: the first that it opens is 1, the next 2. */
export function practiceServer() {
  const server = {
    /** What has arrived, in its order: "1: 0 A" is the answer A to the first question of round 1. */
    reached: [] as string[],
    fail: (_call: string): Error | undefined => undefined,
    /** What it says of a round beside its id. */
    told: {} as Partial<PracticeSession>,
    latest: null as PracticeResumePayload | null,
    lastFinished: null as PracticeResumePayload | null,
  };
  let opened = 0;
  async function take(session_id: number, call: string) {
    await Promise.resolve();
    const error = server.fail(call);
    if (error) throw error;
    server.reached.push(call);
    return session({ session_id, ...server.told });
  }
  beforeEach(() => {
    Object.assign(server, { reached: [], fail: () => undefined, told: {}, latest: null, lastFinished: null });
    opened = 0;
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(practiceApi, 'start').mockImplementation(async ({ group_id, force_new }) => {
      const reply = await take(
        opened + 1,
        ['start', group_id, force_new && 'anew'].filter(Boolean).join(' '),
      );
      opened++;
      return reply;
    });
    vi.spyOn(practiceApi, 'commitAnswer').mockImplementation(
      ({ session_id, question_index, selected_answer }) =>
        take(session_id, `${session_id}: ${question_index} ${selected_answer}`),
    );
    vi.spyOn(practiceApi, 'saveProgress').mockImplementation(({ session_id, last_question_index }) =>
      take(session_id, `${session_id}: at ${last_question_index}`),
    );
    vi.spyOn(practiceApi, 'finish').mockImplementation(async ({ session_id, is_completed }) => ({
      ...(await take(session_id, `${session_id}: ${is_completed ? 'done' : 'given up'}`)),
      is_completed,
    }));
    const find = (name: 'latest' | 'lastFinished') => async () => {
      const error = server.fail(name);
      if (error) throw error;
      return server[name];
    };
    vi.spyOn(practiceApi, 'latest').mockImplementation(find('latest'));
    vi.spyOn(practiceApi, 'lastFinished').mockImplementation(find('lastFinished'));
  });
  return server;
}
