/** A browser has a history of its own. */
export const beneathLinks = {};
