import { useEffect, useState } from 'react';

const RESET_MS = 2000;

/** A state that returns to false after two seconds: for "Saved" on a button. */
export function useTemporaryFlag() {
  const [flag, setFlag] = useState(false);
  useEffect(() => {
    if (!flag) return;
    const timer = setTimeout(setFlag, RESET_MS, false);
    return () => clearTimeout(timer);
  }, [flag]);
  return [flag, setFlag] as const;
}
