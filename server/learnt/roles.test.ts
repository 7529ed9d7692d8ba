// @vitest-environment node
import { expect, test } from 'vitest';
import { likeliestOf, type Roles, rolesOf } from './roles';

const READER: Roles = { roles: rolesOf('AB'), within: ['Ab'], file: '' };
const { length: COUNT } = READER.roles;

/** All ways in which so many pieces may play their roles: what goes on follows its own, or what it may stand behind. */
function waysOf(size: number): number[][] {
  if (!size) return [[]];
  return waysOf(size - 1).flatMap((way) =>
    READER.roles.flatMap((role, next) => {
      const last = READER.roles[way.at(-1) ?? -1] ?? '';
      const goesOn = last.toLowerCase() === role || (last.toUpperCase() === 'A' && role === 'b');
      return role === role.toUpperCase() || goesOn ? [[...way, next]] : [];
    }),
  );
}

test('the likeliest roles, and how sure each is, are those that trying all of them finds', () => {
  const size = 5;
  for (let time = 0; time < 20; time++) {
    const numbers = () => Array.from({ length: COUNT }, () => Math.round(Math.random() * 1000) / 10);
    const speaks = Array.from({ length: size }, numbers);
    const follows = speaks.map(() => Array.from({ length: COUNT + 1 }, numbers));
    const worthOf = (way: number[]) =>
      way.reduce(
        (sum, role, at) =>
          sum + (speaks[at]?.[role] ?? 0) + (follows[at]?.[way[at - 1] ?? COUNT]?.[role] ?? 0),
        0,
      );
    const ways = waysOf(size).map((way) => ({ way, worth: worthOf(way) }));
    const most = Math.max(...ways.map(({ worth }) => worth));
    const { found, sureties } = likeliestOf(READER)(
      size,
      (at) => speaks[at] ?? [],
      (at, last) => follows[at]?.[last] ?? [],
    );
    expect(worthOf([...found])).toBeCloseTo(most);
    for (const [at, surety] of sureties().entries()) {
      const others = ways.flatMap(({ way, worth }) => (way[at] === found[at] ? [] : worth));
      expect(surety).toBeCloseTo(most - Math.max(...others));
    }
  }
});
