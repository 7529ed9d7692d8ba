/** A phone has no such key. */
export const useSpaceKey = () => {};
