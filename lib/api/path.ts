type Names<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Names<Rest>
  : never;

/** What a path such as `/decks/{deck_id}` needs: `id` and `…_id` are numbers, everything else is text. */
export type PathParams<Path extends string> = {
  [Name in Names<Path>]: Name extends 'id' | `${string}_id` ? number : string;
};
export type Endpoint = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;
