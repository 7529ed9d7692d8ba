import type { ReactNode } from 'react';

/** A phone's own switch sees a finger beside it. */
export const SwitchRoom = ({ children }: { children: ReactNode }) => children;
