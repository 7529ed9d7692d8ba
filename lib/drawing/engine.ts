/** What draws on the canvas; it is fetched with the first drawing. */
export const loadDrawings = () => import('./drawings');
