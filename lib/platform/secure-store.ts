/*
 * Passes each call straight to the phone's secure storage; failures reach the caller as rejected
 * promises.
 */
import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

export const secureStore = {
  getItem: (key: string) => getItemAsync(key),
  setItem: (key: string, value: string) => setItemAsync(key, value),
  removeItem: (key: string) => deleteItemAsync(key),
};
