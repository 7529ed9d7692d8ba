/*
 * Answers from `localStorage` at once, yet by promises, so that callers await it as they do on a
 * phone.
 */
import type { store as phoneStore } from './store';

export const store: typeof phoneStore = {
  getItem: async (key) => localStorage.getItem(key),
  setItem: async (key, value) => localStorage.setItem(key, value),
  removeItem: async (key) => localStorage.removeItem(key),
  multiRemove: async (keys) => {
    for (const key of keys) localStorage.removeItem(key);
  },
  // These are the keys of the whole origin, whoever stored them.
  getAllKeys: async () => Object.keys(localStorage),
};
