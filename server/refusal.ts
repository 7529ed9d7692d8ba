/** What the learner is told, in place of an answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    detail: string,
    /** Fields beside `detail`, where the app reads more than the text. */
    readonly more: Record<string, unknown> = {},
  ) {
    super(detail);
  }
}

export function refuse(status: number, detail: string, more?: Record<string, unknown>): never {
  throw new Refusal(status, detail, more);
}
export const gone = (detail: string) => refuse(404, detail);
