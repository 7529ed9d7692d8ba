const MOST = 50;

/** Passes what is left of one run of the app on to the next, and answers what the last one left. */
export type PassOn = (name: string, whatIsLeft: () => string) => string | null;

/**
 * Names each call that does something. One whose answer got lost, also by a reload, keeps its name when it is tried
 * again, by which the server knows it and does nothing twice.
 */
export function nameCalls(newName: () => string, passOn: PassOn) {
  const underWay = new Map<string, string>();
  const whatIsLeft = (): string =>
    JSON.stringify([...lost, ...[...underWay].map(([name, call]) => [call, name])]);
  const lost = new Map<string, string>(JSON.parse(passOn('calls without answer', whatIsLeft) ?? '[]'));
  return {
    nameOf(call: string) {
      const name = lost.get(call) ?? newName();
      lost.delete(call);
      underWay.set(name, call);
      return name;
    },
    /** It was answered, or its answer is lost. */
    ended(name: string, isLost: boolean) {
      const call = underWay.get(name);
      underWay.delete(name);
      if (!call || !isLost) return;
      const [oldest] = lost.keys();
      if (lost.size >= MOST && oldest) lost.delete(oldest);
      lost.set(call, name);
    },
    forget() {
      lost.clear();
      underWay.clear();
    },
  };
}
