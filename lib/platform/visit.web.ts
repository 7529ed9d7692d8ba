/** What a page has begun: a reload and the browser's way back and forth find it again, a new visit doesn't. */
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
