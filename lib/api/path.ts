type Names<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Names<Rest>
  : never;

/** What a path such as `/decks/{deck_id}` needs: `id` and `…_id` are numbers, everything else is text. */
export type PathParams<Path extends string> = {
  [Name in Names<Path>]: Name extends 'id' | `${string}_id` ? number : string;
};
export type Endpoint = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;
export type Values = Record<string, unknown>;
/** An address has room for only so many ids. */
export const MOST_IN_ADDRESS = 500;

/** Puts the values that the path names into it, and leaves the others over. */
export function fill(endpoint: Endpoint, values: Values) {
  const [method = 'GET', template = ''] = endpoint.split(' ');
  const rest = { ...values };
  const path = template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = rest[name];
    delete rest[name];
    return encodeURIComponent(String(value));
  });
  return { method, path, rest };
}

/** Absent, null and blank values stay out, unless an emptied field has to arrive; a list repeats its name. */
export function queryOf(values: Values, withEmpty = false) {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values))
    for (const one of [value].flat())
      if (withEmpty ? one !== undefined && one !== null : String(one ?? '').trim())
        query.append(name, String(one));
  return `${query}` && `?${query}`;
}
