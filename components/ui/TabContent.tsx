import type { ReactNode } from 'react';

/** A phone takes care by itself that nobody comes to what lies behind the open tab. */
export const TabContent = ({ children }: { children: ReactNode }) => children;
