import { useEffect } from 'react';

/** What the toolkit lets the enter key press, and nothing else. */
const DEAF = ['radio', 'checkbox', 'switch', 'tab'].map((role) => `div[role=${role}]`).join();

/** The space bar picks options and turns switches, as anywhere in a browser, in place of scrolling the page. */
export function useSpaceKey() {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const { key, target, repeat } = event;
      if (key !== ' ' || !(target instanceof HTMLElement) || !target.matches(DEAF)) return;
      event.preventDefault();
      if (!repeat) target.click();
    };
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
}
