import { useRef, useState } from 'react';
import { lostSoFar } from './api/session';
import { front } from './front';
import { alertError } from './platform/dialog';

type Failure = {
  /** Heads the alert that gives the error's own words. */
  failed: string;
  /** Stands in for an error without words. */
  otherwise?: string;
};

/**
 * Work that a press begins: `busy` until it is done, deaf to a second press meanwhile, and told when it fails.
 * `const saving = useBusy(save, { failed: '保存失败' })`
 */
export function useBusy<Args extends unknown[]>(
  work: (...args: Args) => unknown,
  { failed, otherwise }: Failure = { failed: '操作失败' },
) {
  const [busy, setBusy] = useState(false);
  const isRunning = useRef(false);
  async function run(...args: Args) {
    if (isRunning.current) return;
    isRunning.current = true;
    const screen = front.get();
    setBusy(true);
    const forgetLost = lostSoFar();
    try {
      await work(...args);
      forgetLost();
    } catch (error) {
      // Whoever has gone on isn't called back.
      if (front.get() === screen) alertError(failed, error, otherwise);
    }
    isRunning.current = false;
    setBusy(false);
  }
  return { busy, run };
}
