// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

// A second `loadable` with the same literal name fails here.
test('no two things that are loaded share a name, under which one would show what the other brought', () => {
  const names = ['app', 'components', 'lib'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.tsx?$/.test(name) && !name.includes('.test.'))
      .flatMap((name) => [...readFileSync(`${folder}/${name}`, 'utf8').matchAll(/\bloadable\(\s*'(.+?)'/g)])
      .map(([, name]) => name),
  );
  // Without this, a pattern that matched nothing would pass on an empty list.
  expect(names.length).toBeGreaterThan(10);
  // Keeps repeats after the first: a, b, a gives [a].
  expect(names.filter((name, place) => names.indexOf(name) !== place)).toEqual([]);
});
