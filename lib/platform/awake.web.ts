/** How long a screen stays lit is left to the browser. */
export const stayAwake = async () => {};
export const maySleep = async () => {};
