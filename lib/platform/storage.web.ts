/*
 * Puts the browser's synchronous `localStorage` behind the phone's promises: what throws, such as
 * a full quota, becomes a rejection.
 */
import type { storage as phoneStorage } from './storage';

export const storage: typeof phoneStorage = {
  getItem: async (key) => localStorage.getItem(key),
  setItem: async (key, value) => localStorage.setItem(key, value),
  removeItem: async (key) => localStorage.removeItem(key),
  // A key that isn't there is passed over.
  multiRemove: async (keys) => {
    for (const key of keys) localStorage.removeItem(key);
  },
  getAllKeys: async () => Object.keys(localStorage),
};
