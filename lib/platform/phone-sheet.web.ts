/** A browser's own dialogs lie apart from the page, and some never tell that they were closed. */
export const showPhoneSheet = <Result>(show: () => Promise<Result>) => show();
