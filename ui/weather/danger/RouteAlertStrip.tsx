/*
 * Shows the findings of the route watch as short lines, each with a danger or warning sign.
 * Alerts, changed forecasts and announced weather are merged into one list, from which weather
 * already told by a danger alert is left out. Days that couldn't be judged, and the states without
 * a result, follow below it.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { signalIcon } from '../../core/kit/signals';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from './danger.module.css';
import { isSameWeather } from './routeWatch';
import { watch, weather } from './texts';
import { useRouteWatch } from './useRouteWatch';
import { alertText, announcedText, changeText, unknownText } from './watchTexts';

/**
 * Limits the merged list only. The lines on unknown days and on a route that is too early stand
 * outside it, so they can't be folded away.
 */
const SHOWN = 3;

/** What the watch over the route has found, above the sidebar's tabs. */
export function RouteAlertStrip() {
  const t = useText();
  const { found } = useRouteWatch();
  const hasRoute = useUserRoutes((s) => activePassage(s) !== null);
  const [expanded, setExpanded] = useState(false);
  // Until the watch has a result, found is empty and these defaults leave the strip without
  // findings; hasRoute then tells "checking" from "no route".
  const { alerts = [], changes = [], announced = [], unknown = [], isTooEarly = false } = found ?? {};
  // Of a storm that she is known to meet, its wind and place are enough here.
  const isTold = (one: LatLng & { timeMs: number }) =>
    alerts.some((alert) => alert.severity === 'danger' && isSameWeather(alert, one));
  // Exposure of an anchorage stays even where a danger alert tells of the same weather.
  const signs = announced.filter((one) => one.type === 'anchorage_exposure' || !isTold(one));
  // Severities are sorted as words, so the spelling of a new one decides its place. The sort is
  // stable: within a severity, alerts stay before changes, and changes before announced weather.
  const lines = [
    ...alerts.map((alert) => ({ severity: alert.severity, text: alertText(alert, t) })),
    ...changes
      .filter((change) => !isTold(change))
      .map((change) => ({ severity: change.severity, text: changeText(change, t) })),
    ...signs.map((alert) => ({ severity: alert.severity, text: announcedText(alert, t) })),
  ].sort((a, b) => a.severity.localeCompare(b.severity));
  return (
    <div className={styles.strip} role="status">
      {(expanded ? lines : lines.slice(0, SHOWN)).map(({ severity, text }) => (
        <Line key={text} signal={severity === 'danger' ? 'danger' : 'warn'} text={text} />
      ))}
      {lines.length > SHOWN && (
        <Button size="compact-xs" onClick={() => setExpanded(!expanded)}>
          {expanded ? t(watch.showLess) : `+${lines.length - SHOWN} ${t(watch.showMore)}`}
        </Button>
      )}
      {unknown.length > 0 && (
        <Line
          signal="warn"
          text={t(watch.notSeen, { days: unknown.map((days) => unknownText(days, t)).join('; ') })}
        />
      )}
      {isTooEarly && <Line signal="warn" text={t(weather.tooEarly)} />}
      {hasRoute && !found && <span className={styles.soft}>{t(watch.checking)}</span>}
      {!hasRoute && <span className={styles.soft}>{t(watch.noRoute)}</span>}
    </div>
  );
}

/**
 * The signal picks both the icon and the CSS variable for its colour, so a new one needs both.
 */
function Line({ signal, text }: { signal: 'danger' | 'warn'; text: string }) {
  const Icon = signalIcon[signal];
  return (
    <span className={styles.alert}>
      <Icon size={16} color={`var(--${signal})`} aria-hidden />
      {text}
    </span>
  );
}
