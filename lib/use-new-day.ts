import { useEffect } from 'react';
import { formatDateKeyLocal } from './days';
import { cache } from './load';

const OFTEN = 15_000;
const today = () => formatDateKeyLocal(new Date());

/** Asks anew for what is shown once another day has begun: by then entries are late, and what was done today isn't. */
export function useNewDay() {
  useEffect(() => {
    let day = today();
    const timer = setInterval(() => {
      if (day === today()) return;
      day = today();
      // Not for what a form begins with.
      cache.refetchQueries({ type: 'active', stale: true });
    }, OFTEN);
    return () => clearInterval(timer);
  }, []);
}
