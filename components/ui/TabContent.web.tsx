import { useIsFocused } from 'expo-router';
import type { ReactNode } from 'react';

/** The other tabs lie behind the open one, where the keyboard would walk through them unseen. */
export const TabContent = ({ children }: { children: ReactNode }) => (
  <div inert={!useIsFocused()} style={{ display: 'contents' }}>
    {children}
  </div>
);
