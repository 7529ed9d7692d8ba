/** Takes a name for this tab until it is let go or the tab closes; null while another tab has it. */
export const claim = (name: string) =>
  new Promise<(() => void) | null>((resolve) => {
    const keep = () => new Promise<void>((letGo) => resolve(letGo));
    // Pages that came over plain HTTP know nothing of other tabs.
    if (!navigator.locks) keep();
    else navigator.locks.request(name, { ifAvailable: true }, (lock) => (lock ? keep() : resolve(null)));
  });
