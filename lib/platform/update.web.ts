/** A browser has the newest version whenever it loads the page. */
export const fetchUpdate = async (): Promise<boolean | null> => null;
export const restart = async () => location.reload();
