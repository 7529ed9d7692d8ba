import type { ReactNode } from 'react';

/** A browser turns a switch also from the label around it. */
export const SwitchRoom = ({ children }: { children: ReactNode }) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the switch comes as its child.
  <label style={{ display: 'flex', padding: '12px 2px', margin: '-12px -2px' }}>{children}</label>
);
