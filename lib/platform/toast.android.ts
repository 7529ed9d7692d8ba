import { ToastAndroid } from 'react-native';
import { createStore } from '@/lib/store';

/** Android draws its toasts itself. */
export const toastLine = createStore<string | null>(null);

export const toast = (line: string) => ToastAndroid.show(line, ToastAndroid.SHORT);
