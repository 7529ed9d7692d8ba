import { useState } from 'react';

/** For a button whose work takes a while and tells of its own failures: `busy` until it is done. */
export function useBusy(work: () => unknown) {
  const [busy, setBusy] = useState(false);
  const run = async () => {
    setBusy(true);
    await work();
    setBusy(false);
  };
  return { busy, run };
}
