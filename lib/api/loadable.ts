/** Something that can be loaded: it knows the name under which its answers are kept. */
export type Loadable<Params, Answer> = ((params: Params, signal: AbortSignal) => Promise<Answer>) & {
  loads: string;
};

/** Server calls have their name already; this gives one to what reads in some other way. */
export const loadable = <Args extends unknown[], Answer>(
  loads: string,
  ask: (...args: Args) => Promise<Answer>,
) => Object.assign(ask, { loads });
