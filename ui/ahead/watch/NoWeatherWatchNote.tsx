import { useEffect, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { NoWatchNote } from '../../core/map/NoWatchNote';
import { pause } from '../../core/net/pause';
import { activePassage, activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { isBadWeatherAhead } from '../../routing/passage/judgedPassage';
import { useActiveWayAhead } from '../../routing/passage/useWayAhead';
import { readStoredWeather } from '../../weather/at/storedWeather';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { useShelterConfig } from '../danger/useShelterConfig';
import { passageNow, passageOnBoard } from './checkPassageAhead';
import { predictive } from './predictiveTexts';

/** Debounce time, because a route changes continuously while it is dragged, and its weather arrives in parts. */
const DEBOUNCE_MS = 1000;

/**
 * Whether the verdict on the active route is WAIT because of the weather. It is taken as often as the watch would: each position of the
 * boat would be too often. The forecast is fetched for it only once she has left: before, the views of the route do that.
 */
function useIsBadWeatherAhead(): boolean {
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const plan = useUserRoutes((s) => planOf(activeRoute(s)));
  const hasLeft = useActiveWayAhead() !== null;
  const weather = useLoadedWeatherForWarnings();
  const now = useNow(useShelterConfig((s) => s.config.alertPollMinutes) * 60_000);
  const [isBad, setBad] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of these asks for a new verdict
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        await pause(DEBOUNCE_MS, signal);
        await readStoredWeather();
        const passage = hasLeft ? await passageNow() : passageOnBoard();
        if (!signal.aborted) setBad(passage !== null && isBadWeatherAhead(passage.judged));
      }),
    [waypoints, plan, hasLeft, weather, now],
  );
  return isBad;
}

/** Notice on the chart that a gale lies ahead on the active route and the weather watch is switched off. */
export function NoWeatherWatchNote() {
  const routeId = useUserRoutes((s) => s.activeRouteId);
  return useIsBadWeatherAhead() && <GaleNote key={routeId} />;
}

/** Stays closed until this gale is over. */
function GaleNote() {
  const t = useText();
  const [isDismissed, setDismissed] = useState(false);
  if (isDismissed) return null;
  return (
    <NoWatchNote
      watch="weather"
      title={t(predictive.none)}
      onSwitchOn={() => void import('../danger/routeMonitor').then((monitor) => monitor.switchOnRouteWatch())}
      onDismiss={() => setDismissed(true)}
    >
      {t(predictive.isOff)}
    </NoWatchNote>
  );
}
