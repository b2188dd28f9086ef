import { Activity, type ReactNode, useState } from 'react';

/**
 * Mounts its children when `isOpen` is first true. When closed again, they are only hidden: they keep their state, such as
 * typed text, but their effects are cleaned up.
 */
export function MountOnOpen({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const [wasOpened, setWasOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setWasOpened(true);
  return wasOpened && <Activity mode={isOpen ? 'visible' : 'hidden'}>{children}</Activity>;
}
