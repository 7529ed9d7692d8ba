/** Only windows wider than their content have room beside it. */
export const useSideWheel = () => {};
