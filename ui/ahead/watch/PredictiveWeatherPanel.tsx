import { ActionIcon, Button } from '@mantine/core';
import {
  Anchor,
  Gauge,
  type LucideIcon,
  MapPin,
  RefreshCw,
  Sailboat,
  Shuffle,
  TriangleAlert,
  Wind,
} from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { mayNotify } from '../../core/alarm/notify';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText, formatUpdatedAgo } from '../../core/i18n/times';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Waiting } from '../../core/kit/phases';
import { Chip, Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useFolded } from '../../core/kit/useFolded';
import { useNow } from '../../core/kit/useNow';
import { showPlace } from '../../core/session/useFlyTo';
import { isAdvisedAgainst, reasonText } from '../../routing/departures/reasonText';
import type { Passage } from '../../routing/passage/simulatePassage';
import { useJudgedPassage } from '../../routing/passage/useJudgedPassage';
import { hasArrived } from '../../routing/passage/wayAhead';
import { verdicts } from '../../routing/texts';
import { reached, withoutGusts } from '../../weather/assessmentTexts';
import { severityColours } from '../../weather/severity';
import danger from '../danger/danger.module.css';
import type { RouteWeatherAlert } from '../danger/forecastChanges';
import { type RouteForecastAlert, worstFirst } from '../danger/routeDanger';
import { watch } from '../danger/texts';
import { isWatchWanted, type RouteFindings, useRouteWatch } from '../danger/useRouteWatch';
import { useShelterConfig } from '../danger/useShelterConfig';
import { changeText, placeAndHour, reasonsText } from '../danger/watchTexts';
import { endsEarlyMs, isFullyChecked } from './checkCoverage';
import type { PredictiveAlert, PredictiveAlertType } from './predictiveAlerts';
import { predictive } from './predictiveTexts';
import { markAsRead, useReadAlerts } from './readAlerts';

const monitor = () => import('../danger/routeMonitor');

const ALERT_TYPES: Record<PredictiveAlertType, [icon: LucideIcon, label: Text]> = {
  weather_degradation: [Wind, predictive.typeDegradation],
  anchorage_exposure: [Anchor, predictive.typeAnchorage],
  weather_here: [Sailboat, predictive.typeHere],
  unknown_here: [Sailboat, predictive.typeHere],
  pressure_anomaly: [Gauge, predictive.typePressure],
  model_divergence: [Shuffle, predictive.typeConfidence],
  way_danger: [TriangleAlert, predictive.typeWay],
};

const watchedPart = (passage: Passage) =>
  hasArrived(passage) ? watch.fromHere : passage.isUnderWay ? watch.fromBoat : watch.fromDeparture;

/** Starts and stops the route watch, and shows its status and what it predicts. */
export function PredictiveWeatherPanel() {
  const t = useText();
  const { isRunning, isChecking, canNotify, findings } = useRouteWatch();
  const minutes = useShelterConfig((s) => s.config.alertPollMinutes);
  const now = useNow(30_000);
  // Opening this panel starts the watch, unless the sailor has ever started or stopped it himself.
  useEffect(() => {
    if (isWatchWanted.read() !== null || useRouteWatch.getState().isRunning) return;
    void monitor().then(({ startRouteWeatherMonitor }) => startRouteWeatherMonitor());
  }, []);
  const start = () => void monitor().then(({ switchOnRouteWatch }) => switchOnRouteWatch());
  const stop = () => void monitor().then(({ stopRouteWeatherMonitor }) => stopRouteWeatherMonitor());
  const refresh = () => void monitor().then(({ checkRouteNow }) => checkRouteNow());
  const buttons = (
    <span className={danger.alert}>
      {isRunning && (
        <Tooltip content={t(predictive.refresh)}>
          <ActionIcon size={28} aria-label={t(predictive.refresh)} disabled={isChecking} onClick={refresh}>
            <RefreshCw size={16} />
          </ActionIcon>
        </Tooltip>
      )}
      <Button size="xs" variant={isRunning ? 'default' : 'filled'} onClick={isRunning ? stop : start}>
        {t(isRunning ? predictive.stop : predictive.start)}
      </Button>
    </span>
  );
  return (
    <Section title={t(predictive.title)} note={buttons}>
      {!isRunning && <p className={kit.note}>{t(predictive.inactive)}</p>}
      {isRunning && !findings && <Waiting lines={1}>{t(watch.checking)}</Waiting>}
      {isRunning && findings && (
        <div className={kit.stack}>
          <p className={kit.note}>
            <Status findings={findings} />{' '}
            {t(predictive.ago, {
              age: formatUpdatedAgo(findings.checkedAt, Math.max(now, findings.checkedAt)),
            })}
            {'. '}
            {t(watchedPart(findings.passage), { minutes })}
          </p>
          {!canNotify && !mayNotify() && <NotificationsOff />}
          <ForecastEnd findings={findings} />
          <Predictions findings={findings} />
        </div>
      )}
    </Section>
  );
}

/** Warns that dangers aren't notified, and offers to allow it. */
function NotificationsOff() {
  const t = useText();
  const allow = () => void monitor().then(({ askToNotifyOfDanger }) => askToNotifyOfDanger());
  const canAsk = 'Notification' in window && Notification.permission === 'default';
  return (
    <Notice
      signal="warn"
      action={
        canAsk && (
          <Button size="xs" onClick={allow}>
            {t(predictive.allow)}
          </Button>
        )
      }
    >
      {t(watch.silent)}
    </Notice>
  );
}

const countOf = ({ alerts, changes, predictiveAlerts }: RouteFindings, severity?: 'danger') =>
  [...alerts, ...changes, ...predictiveAlerts].filter((alert) => !severity || alert.severity === severity)
    .length;

/** The watch's status as a chip. It is green only if the whole passage was checked in a forecast less than a day old. */
function Status({ findings }: { findings: RouteFindings }) {
  const t = useText();
  const now = useNow(60_000);
  // By the newest forecast, which the watch may still be checking.
  const judged = useJudgedPassage() ?? findings.judged;
  const count = countOf(findings);
  const alerts = ` — ${t(predictive.alerts, { count })}`;
  if (countOf(findings, 'danger') > 0)
    return <Chip signal="danger">{t(predictive.statusDanger) + alerts}</Chip>;
  if (count > 0) return <Chip signal="warn">{t(predictive.statusWarning) + alerts}</Chip>;
  if (!isFullyChecked(findings, now)) {
    const isPartlyKnown = findings.passage.moments.some(({ weather }) => weather.wind);
    return <Chip signal="warn">{t(isPartlyKnown ? predictive.statusPartly : predictive.statusUnknown)}</Chip>;
  }
  if (judged.reason === 'arrived') return <Chip>{reasonText(judged, t)}</Chip>;
  if (judged.verdict === 'CHECKING') return <Chip>{t(verdicts.CHECKING)}</Chip>;
  if (isAdvisedAgainst(judged))
    return <Chip signal="warn">{`${t(verdicts[judged.verdict])} — ${reasonText(judged, t)}`}</Chip>;
  if (findings.lacksGusts) return <Chip>{t(withoutGusts.withinLimits)}</Chip>;
  return <Chip signal="good">{t(predictive.statusClear) + alerts}</Chip>;
}

/** A note with the end of the forecast, shown only if the boat arrives later. */
function ForecastEnd({ findings }: { findings: RouteFindings }) {
  const t = useText();
  const language = useContentLanguage();
  const endMs = endsEarlyMs(findings);
  if (endMs === null) return null;
  return <p className={kit.note}>{t(predictive.endsEarly, { time: dayAndClockText(endMs, language) })}</p>;
}

/**
 * Cards for predictive alerts and changes of the forecast. Of the weather beyond the limits only the worst has one, because
 * `RouteWeatherAlertsPanel` lists it.
 */
function Predictions({ findings: { alerts, predictiveAlerts, changes } }: { findings: RouteFindings }) {
  const t = useText();
  const { unread, read } = useReadAlerts(
    [...predictiveAlerts, ...changes].sort((a, b) => a.severity.localeCompare(b.severity)),
  );
  const { rows, button } = useFolded(unread);
  return (
    <>
      <WorstWeather alerts={alerts} />
      {rows.length > 0 && (
        <div className={danger.cards}>
          <AlertCards alerts={rows} />
          {button}
          <Button size="xs" onClick={() => markAsRead(unread)}>
            {t(predictive.clear)}
          </Button>
        </div>
      )}
      {read.length > 0 && (
        <Fold head={t(predictive.read, { count: read.length })}>
          <div className={danger.cards}>
            <AlertCards alerts={read} />
          </div>
        </Fold>
      )}
    </>
  );
}

/** A card for the worst weather that the boat meets, and the number of the other alerts for it. */
function WorstWeather({ alerts }: Pick<RouteFindings, 'alerts'>) {
  const t = useText();
  const [worst, ...others] = alerts.toSorted(worstFirst);
  if (!worst) return null;
  return (
    <div className={danger.cards}>
      <AlertCard alert={worst} icon={Wind} label={t(predictive.typeWay)}>
        {t(reached[worst.severity], { reasons: reasonsText(worst, t) })}
      </AlertCard>
      {others.length > 0 && (
        <span className={kit.note}>{t(predictive.listedBelow, { count: others.length })}</span>
      )}
    </div>
  );
}

const AlertCards = ({ alerts }: { alerts: readonly (PredictiveAlert | RouteWeatherAlert)[] }) =>
  alerts.map((alert) =>
    'message' in alert ? (
      <PredictiveAlertCard key={`${alert.danger ?? alert.type} ${alert.timeMs}`} alert={alert} />
    ) : (
      <ChangeCard key={`${alert.type} ${alert.timeMs}`} change={alert} />
    ),
  );

function PredictiveAlertCard({ alert }: { alert: PredictiveAlert }) {
  const t = useText();
  const [icon, label] = ALERT_TYPES[alert.type];
  return (
    <AlertCard alert={alert} icon={icon} label={t(label)}>
      {t(alert.message, alert.values)}
    </AlertCard>
  );
}

function ChangeCard({ change }: { change: RouteWeatherAlert }) {
  const t = useText();
  return (
    <AlertCard
      alert={change}
      icon={change.type === 'wind_increase' ? Wind : Gauge}
      label={t(predictive.typeChange)}
    >
      {changeText(change, t)}
    </AlertCard>
  );
}

interface AlertCardProps {
  alert: PredictiveAlert | RouteWeatherAlert | RouteForecastAlert;
  icon: LucideIcon;
  label: string;
  children: ReactNode;
}

function AlertCard({ alert, icon: Icon, label, children }: AlertCardProps) {
  return (
    <button
      type="button"
      className={danger.card}
      style={severityColours(alert.severity)}
      onClick={() => showPlace(alert.lat, alert.lng)}
    >
      <span className={danger.cardHead}>
        <Icon size={16} aria-hidden />
        <b>{label}</b>
        <MapPin size={14} aria-hidden />
      </span>
      <span>{children}</span>
      <span className={kit.note}>{placeAndHour(alert)}</span>
    </button>
  );
}
