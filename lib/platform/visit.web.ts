/** Keeps what a page has begun for a reload, and for the browser's way back and forth; a new visit finds nothing. */
export function openVisit<Kept>() {
  // The router names each place in the browser's history.
  const place = window.history.state?.id;
  const key = `visit:${place}:${window.location.href}`;
  return {
    kept: JSON.parse((place && sessionStorage.getItem(key)) || 'null') as Kept | null,
    keep(value: Kept) {
      if (place) sessionStorage.setItem(key, JSON.stringify(value));
    },
  };
}
