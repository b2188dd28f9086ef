import { onChangeOf } from '../core/kit/reportFaults';
import { desktopBridge } from '../core/net/desktopBridge';
import { reportProblem } from '../core/store/problems';
import { IS_APPLE_HANDHELD } from '../core/system';
import { useUserRoutes } from '../planning/routes/useUserRoutes';

/** Whether the page runs as an installed program. */
const isInstalled = () => matchMedia('(display-mode: standalone)').matches;

/**
 * In a browser, asks it to keep what the sailor makes from the first route on. On iPhone and iPad it then says that an installed
 * program has a storage of its own, and should be installed first. Earlier, that message would cover his harbour's weather.
 */
export function keepOnDevice(): () => void {
  if (desktopBridge()) return () => {};
  const keep = () => void navigator.storage?.persist?.().catch(() => false);
  if (useUserRoutes.getState().routes.length > 0) keep();
  return onChangeOf(useUserRoutes, ({ routes }, before) => {
    if (routes.length === 0 || before.routes.length > 0) return;
    keep();
    if (IS_APPLE_HANDHELD && !isInstalled())
      void import('./texts').then(({ offline }) =>
        reportProblem({ id: 'install', text: offline.installFirst }),
      );
  });
}
