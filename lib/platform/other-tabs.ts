/** A phone runs the app once. */
export const whenChangedElsewhere = (_key: string, _listener: () => void) => {};
