import { setImmediate as settled } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { openTurns } from './turns';

test('however much two people want, a third is served at once, and a fourth before their next', async () => {
  const { inTurn } = openTurns(4, 2);
  const begun: string[] = [];
  const ends = new Map<string, () => void>();
  const want = (person: string, name: string) =>
    inTurn(person, () => {
      begun.push(name);
      return new Promise<void>((end) => ends.set(name, end));
    });
  for (const name of ['a1', 'a2', 'a3', 'b1', 'b2', 'b3', 'c1', 'd1']) want(name.charAt(0), name);
  await settled();
  expect(begun).toEqual(['a1', 'a2', 'b1', 'c1']);
  ends.get('b1')?.();
  await settled();
  expect(begun.slice(4)).toEqual(['d1']);
});

test('whoever gives up while they wait leaves their place to others', async () => {
  const { inTurn } = openTurns(2, 1);
  const [giveUp, held] = [new AbortController(), new AbortController()];
  const running = inTurn(
    'a',
    () => new Promise<void>((end) => held.signal.addEventListener('abort', () => end())),
  );
  const given = inTurn('a', async () => 'never', giveUp.signal);
  const last = inTurn('a', async () => 'done');
  giveUp.abort(new Error('no more'));
  await expect(given).rejects.toThrow('no more');
  held.abort();
  await running;
  expect(await last).toBe('done');
});
