import { readdirSync, readFileSync } from 'node:fs';

/** Every call as `lib/api` writes it: 'GET /decks/{id}'. Comments hold examples. */
export const CALLS = readdirSync('lib/api')
  .filter((file) => !file.includes('.test.'))
  .flatMap((file) =>
    readFileSync(`lib/api/${file}`, 'utf8')
      .replace(/\/\*.*?\*\//gs, '')
      .split("'"),
  )
  .filter((text) => /^(GET|POST|PUT|PATCH|DELETE) \/\S+$/.test(text));

/** The call with something in place of what its path names. */
export function filled(call: string) {
  const [method = '', path = ''] = call
    .replace(/\{(id|\w+_id)\}/g, '1')
    .replace(/\{\w+\}/g, 'x')
    .split(' ');
  return { method, path };
}
