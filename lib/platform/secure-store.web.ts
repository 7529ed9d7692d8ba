/** A browser has no store for secrets: they lie beside the plain ones, under keys of their own. */
export const keyOf = (key: string) => `secure.${key}`;

export const secureStore = {
  getItem: async (key: string) => localStorage.getItem(keyOf(key)),
  setItem: async (key: string, value: string) => localStorage.setItem(keyOf(key), value),
  removeItem: async (key: string) => localStorage.removeItem(keyOf(key)),
};
