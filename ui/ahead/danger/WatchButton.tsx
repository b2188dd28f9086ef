import { Siren } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton, WarningSign } from '../../core/kit/IconButton';
import { showTab } from '../../core/session/useSidebar';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { watch } from './texts';
import { hasWatchNews, useRouteWatch } from './useRouteWatch';

/** Starts and stops the route weather watch. Its badge shows the worst severity found. */
export function WatchButton() {
  const t = useText();
  const isRunning = useRouteWatch((s) => s.isRunning);
  const worst = useRouteWatch((state) => {
    const { alerts = [], changes = [], predictiveAlerts = [] } = state.findings ?? {};
    if ([...alerts, ...changes, ...predictiveAlerts].some(({ severity }) => severity === 'danger'))
      return 'danger';
    return hasWatchNews(state) && state.findings ? 'warn' : null; // unknown weather alone is worth a warning, too
  });
  const toggleWatch = async () => {
    if (!isRunning) showTab('route/weather/watch'); // without an active route, the sidebar says that one is missing
    if (!isRunning && !activePassage(useUserRoutes.getState())) return;
    const monitor = await import('./routeMonitor');
    if (isRunning) return monitor.stopRouteWeatherMonitor();
    monitor.switchOnRouteWatch();
  };
  return (
    <IconButton
      icon={Siren}
      label={`${t(watch.title)}\n${t(isRunning ? watch.stop : watch.start)}`}
      size={40}
      iconSize={20}
      aria-pressed={isRunning}
      onClick={() => void toggleWatch()}
    >
      {worst && <WarningSign signal={worst} />}
    </IconButton>
  );
}
