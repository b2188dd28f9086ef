import { useEffect, useState } from 'react';

const MOMENT_MS = 2000;

/** A flag that resets itself after a moment: for what has just been saved or sent. */
export function useTemporaryFlag() {
  const [raised, setRaised] = useState(false);
  useEffect(() => {
    if (!raised) return;
    const timer = setTimeout(setRaised, MOMENT_MS, false);
    return () => clearTimeout(timer);
  }, [raised]);
  return [raised, setRaised] as const;
}
