/** What lies beneath a screen that a link opened, so that the phone's back key leads to it. */
export const beneathLinks = { initialRouteName: '(tabs)' };

/** Only a browser goes back to where it began. */
export const useKeptStart = () => {};
