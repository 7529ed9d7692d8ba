/** A phone's ways back go through the `onBack` of its screen. */
export const useHeldBack = (_isHeld: boolean, _onBack: () => void) => {};
