import { useEffect, useState } from 'react';

/** Has a picture asked for until it comes, ever more rarely: each new `key` is another try. */
export function usePatience() {
  const [failures, setFailures] = useState(0);
  const [tries, setTries] = useState(0);
  useEffect(() => {
    if (!failures) return;
    const timer = setTimeout(() => setTries((before) => before + 1), Math.min(500 * 2 ** failures, 30_000));
    return () => clearTimeout(timer);
  }, [failures]);
  return {
    key: tries,
    onError: () => setFailures(failures + 1),
    onLoad: () => setFailures(0),
    hasFailed: failures > 0,
  };
}
