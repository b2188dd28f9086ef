import { Button } from '@mantine/core';
import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Age } from '../../core/kit/phases';
import { signalIcon } from '../../core/kit/signals';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { dayAndClockText } from '../times';
import styles from './danger.module.css';
import type { RouteWeatherAlert } from './routeWatch';
import { watch } from './texts';
import { useRouteWatch } from './useRouteWatch';

const SHOWN = 3;

/** What the watch over the route has found, above the sidebar's tabs. */
export function RouteAlertStrip() {
  const t = useText();
  const { points, checkedAt, isChecking } = useRouteWatch();
  const hasRoute = useUserRoutes((s) => activePassage(s) !== null);
  const [expanded, setExpanded] = useState(false);
  const alerts = points.flatMap((point) => point.alerts);
  const shown = expanded ? alerts : alerts.slice(0, SHOWN);
  const unwatched = points.flatMap((point, i) => (point.checkedAt === checkedAt ? [] : `WPT ${i + 1}`));
  return (
    <div className={styles.strip} role="status">
      {shown.map((alert) => (
        <Alert
          key={`${alert.waypointIndex} ${alert.message.text}`}
          alert={alert}
          isNew={alert.checkedAt === checkedAt}
        />
      ))}
      {alerts.length > SHOWN && (
        <Button size="compact-xs" onClick={() => setExpanded(!expanded)}>
          {expanded ? t(watch.showLess) : `+${alerts.length - SHOWN} ${t(watch.showMore)}`}
        </Button>
      )}
      {unwatched.length > 0 && !isChecking && (
        <span className={styles.alert}>
          <TriangleAlert size={16} color="var(--warn)" aria-hidden />
          {t(watch.noForecast, { places: unwatched.join(', ') })}
        </span>
      )}
      {isChecking && alerts.length === 0 && <span className={styles.soft}>{t(watch.checking)}</span>}
      {!hasRoute && <span className={styles.soft}>{t(watch.noRoute)}</span>}
    </div>
  );
}

function Alert({
  alert: { severity, message, checkedAt },
  isNew,
}: {
  alert: RouteWeatherAlert;
  isNew: boolean;
}) {
  const t = useText();
  const language = useContentLanguage();
  const signal = severity === 'danger' ? 'danger' : 'warn';
  const Icon = signalIcon[signal];
  return (
    <span className={styles.alert}>
      <Icon size={16} color={`var(--${signal})`} aria-hidden />
      {t(message.text, message.values)}
      {!isNew && <Age>{t(watch.checkedAt, { time: dayAndClockText(checkedAt, language) })}</Age>}
    </span>
  );
}
