/** Tells when another tab has changed what the plain store holds under a key. */
export const whenChangedElsewhere = (key: string, listener: () => void) =>
  window.addEventListener('storage', (event) => {
    // Without a key, everything was removed.
    if (event.key === key || event.key === null) listener();
  });
