import { useState } from 'react';
import { drafts } from './useOpenForm';

/** Like `useState`, for a field of the open form. Keeps the input while the sailor looks at another tab. */
export function useDraft<T>(name: string, initial: () => T): [T, (typed: T) => void] {
  const [value, setValue] = useState(() => {
    if (!drafts.has(name)) drafts.set(name, initial());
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
