/** Hands something over to the page that comes after a reload. A phone's app is never loaded anew. */
export const overReload = (_name: string, _whatIsLeft: () => string): string | null => null;
