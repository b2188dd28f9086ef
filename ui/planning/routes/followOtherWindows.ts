import { SAVED_ROUTES_STORAGE_KEY, savedRoutes } from './savedRoutes';
import { useUserRoutes } from './useUserRoutes';

/** A shared link opens a window of its own. What it adds must outlast the next change made in this one. */
export function followOtherWindows(): () => void {
  const onStorage = ({ key, newValue }: StorageEvent) => {
    if (key === SAVED_ROUTES_STORAGE_KEY && newValue) useUserRoutes.setState({ routes: savedRoutes.read() });
  };
  window.addEventListener('storage', onStorage);
  return () => window.removeEventListener('storage', onStorage);
}
