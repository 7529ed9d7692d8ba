/** The phone's web view shows them like pages. */
export const DRAWS_OFFICE_FILES = true;
