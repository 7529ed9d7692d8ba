// @vitest-environment node
import { expect, test } from 'vitest';
import type { QuestionBank, QuestionBankItem } from '@/lib/api/question-banks';
import { judgeAnswer, QUESTION_TYPES } from '@/lib/practice/questions';
import { testServer } from '../test';

test('a new learner begins with questions of every type, and each can be answered', async () => {
  const { signIn, url } = await testServer({ seeded: true });
  const { ask } = await signIn();
  const mine = await ask<{ items: QuestionBank[] }>('GET /question-banks?include_public=false');
  expect(mine.body.items.map((bank) => [bank.question_count, bank.viewer_relationship])).toEqual([
    [32, 'owner'],
    [45, 'owner'],
  ]);
  const all = await ask<{ items: QuestionBank[] }>('GET /question-banks?include_public=true');
  const banks = [...mine.body.items, ...all.body.items];
  const lists = await Promise.all(
    banks.map(({ id }) => ask<{ items: QuestionBankItem[] }>(`GET /question-banks/${id}/items`)),
  );
  const items = lists.flatMap(({ body }) => body.items);
  // Equal sets fail both ways: when a type has no question, and when a question has a type that
  // `QUESTION_TYPES` doesn't know.
  expect(new Set(items.map((item) => item.question_type))).toEqual(new Set(Object.keys(QUESTION_TYPES)));
  // The stored answer is given back as if a learner had entered it. A question without one is
  // judged on an empty answer, and the question's text as the message tells which one failed.
  for (const item of items) expect(judgeAnswer(item, item.answer ?? '', true), item.question).toBe('correct');

  // Cuts the address out of the question's markup, up to its ending; a question without a picture
  // adds nothing.
  const pictures = items.flatMap(({ question }) => question.match(/http[^"]+\.png/) ?? []);
  expect(pictures).toHaveLength(2);
  for (const picture of pictures)
    expect((await fetch(picture)).headers.get('content-type')).toBe('image/png');
  expect(pictures[0]).toContain(url);
});
