/** A browser's back button walks its own history. */
export const WayBack = (_: { onBack: () => void }) => null;
