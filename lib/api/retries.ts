const MOST = 50;

/**
 * Names each call that does something. One whose answer got lost keeps its name when it is tried again, by which the
 * server knows it and does nothing twice.
 */
export function nameCalls(newName: () => string) {
  const lost = new Map<string, string>();
  return {
    nameOf(call: string) {
      const name = lost.get(call) ?? newName();
      lost.delete(call);
      return name;
    },
    gotLost(call: string, name: string) {
      const [oldest] = lost.keys();
      if (lost.size >= MOST && oldest) lost.delete(oldest);
      lost.set(call, name);
    },
  };
}
