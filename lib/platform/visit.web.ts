/** Keeps what a page has begun, and beside it things of another name, for a reload, and for the browser's way back and forth; a new visit finds nothing. */
export function openVisit<Kept>(what = '') {
  // The router names each place in the browser's history.
  const place = window.history.state?.id;
  const key = `visit:${place}:${what}:${window.location.href}`;
  return {
    kept: JSON.parse((place && sessionStorage.getItem(key)) || 'null') as Kept | null,
    keep(value: Kept) {
      if (place) sessionStorage.setItem(key, JSON.stringify(value));
    },
  };
}
