/** Browsers and Android would only download them. */
export const DRAWS_OFFICE_FILES = false;
