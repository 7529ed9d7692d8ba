/** Hands something over to the page that comes after a reload, and answers what the one before has left. */
export function overReload(name: string, whatIsLeft: () => string) {
  const left = sessionStorage.getItem(name);
  sessionStorage.removeItem(name);
  window.addEventListener('pagehide', () => sessionStorage.setItem(name, whatIsLeft()));
  return left;
}
