/** What lies beneath a screen that a link opened, so that the phone's back key leads to it. */
export const beneathLinks = { initialRouteName: '(tabs)' };
