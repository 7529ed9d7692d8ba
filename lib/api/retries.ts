import { statusOf } from './error';

const MOST = 50;

/** Passes what is left of one run of the app on to the next, and answers what the last one left. */
export type PassOn = (name: string, whatIsLeft: () => string) => string | null;
type Sent = { call: string; name: string };

/**
 * Names each call that does something. One whose answer got lost, also by a reload, keeps its name when it is tried
 * again, by which the server knows it and does nothing twice.
 */
export function nameCalls(newName: () => string, passOn: PassOn) {
  const whatIsLeft = () => JSON.stringify([...lost(), ...underWay]);
  let underWay: Sent[] = [];
  let known: Sent[] | undefined;
  /** Read when it is first needed: a browser's start would have to wait for it. */
  function lost() {
    known ??= JSON.parse(passOn('calls without answer', whatIsLeft) ?? '[]') as Sent[];
    return known;
  }
  return {
    async byName<Answer>(call: string, send: (name: string) => Promise<Answer>) {
      const before = lost().find((one) => one.call === call);
      const sent = { call, name: before?.name ?? newName() };
      known = lost().filter((one) => one !== before);
      underWay = [...underWay, sent];
      try {
        return await send(sent.name);
      } catch (error) {
        const status = statusOf(error);
        const isLost = (!status || status >= 500) && underWay.includes(sent);
        if (isLost) known = [...lost(), sent].slice(-MOST);
        throw error;
      } finally {
        underWay = underWay.filter((one) => one !== sent);
      }
    },
    /** Answers what to do once something else has gone well: the same as what got lost before is then meant anew. */
    lostSoFar() {
      const before = lost();
      return () => {
        known = lost().filter((one) => !before.includes(one));
      };
    },
    forget() {
      // Where none was needed yet, the last run's are still kept for this one.
      lost();
      known = [];
      underWay = [];
    },
  };
}
