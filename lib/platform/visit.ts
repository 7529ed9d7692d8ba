/** On a phone a screen lives as long as the visit to it: there is nothing to find again. */
export const openVisit = <Kept>(_what = '') => ({ kept: null as Kept | null, keep(_: Kept) {} });
