import { createStore } from './store';

/** The address of the screen in front. */
export const front = createStore('/');
