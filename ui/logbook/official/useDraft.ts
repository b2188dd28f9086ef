import { useState } from 'react';
import { drafts } from './useOpenForm';

/** As `useState`, for what is typed into the open form: it is still there after a look at another tab. */
export function useDraft<T>(name: string, first: () => T): [T, (typed: T) => void] {
  const [value, setValue] = useState(() => {
    if (!drafts.has(name)) drafts.set(name, first());
    return drafts.get(name) as T;
  });
  return [
    value,
    (typed) => {
      drafts.set(name, typed);
      setValue(typed);
    },
  ];
}
