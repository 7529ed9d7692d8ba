/** Whoever listens hears it, however the phone rings. An iPhone has to be asked for that. */
export const playInSilentMode = async () => {};
