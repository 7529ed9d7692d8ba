import { useEffect } from 'react';

/** How many forms are being sent. */
let sending = 0;
/** Nobody leaves a form that is on its way: its answer leads on, or brings the form back to life. */
export const isSent = () => sending > 0;
export function useSent(isOnItsWay: boolean) {
  useEffect(() => {
    if (!isOnItsWay) return;
    sending++;
    return () => {
      sending--;
    };
  }, [isOnItsWay]);
}
