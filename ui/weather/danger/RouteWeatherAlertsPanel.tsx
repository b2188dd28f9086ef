/*
 * Turns a route into a list of weather alerts and shows it as a panel. The waypoints become sample
 * places, which go with the weather on hand, the limits, the current hour and the shown moment
 * into one `RouteToJudge`. A change in any of these starts a new asynchronous check, and the
 * components below all draw from the `RouteAlertCheck` that comes back. The forecasts that the
 * places still need are requested alongside. An older check of the same places stays visible until
 * the newer one is done.
 */
import { Button } from '@mantine/core';
import { MapPin, RefreshCw, SlidersHorizontal } from 'lucide-react';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Failed, Waiting } from '../../core/kit/phases';
import { Chip, Notice, signalIcon } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { waveHeightColor, windSpeedColor } from '../../core/map/colourScales';
import { useShown } from '../../core/session/useShown';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { LimitsEditor } from '../../routing/limits/LimitsEditor';
import { useAlertThresholds } from '../alertThresholds';
import { useBeyondFile, usePlaceForecasts, useWeatherOnHand } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { dayText, fullDateText } from '../times';
import { alertSamplePoints } from './alongRoute';
import styles from './danger.module.css';
import {
  checkRouteDanger,
  PARTS_TO_JUDGE,
  type RouteAlertCheck,
  type RouteForecastAlert,
  type RouteToJudge,
} from './routeDanger';
import { SEVERITY_SIGNALS, severityColours } from './severity';
import { weather } from './texts';
import { showAlert } from './useShownAlert';

/** The last check of the same places. It stays while another one is made. */
function useCheck(toJudge: RouteToJudge): { check: RouteAlertCheck | null; isNewest: boolean } {
  // The result is kept together with the very object it was made from, so that a later render can
  // tell whose answer it holds.
  const [made, setMade] = useState<{ of: RouteToJudge; check: RouteAlertCheck } | null>(null);
  useEffect(() => {
    // Each input has its own controller. When `toJudge` changes or the panel closes, the cleanup
    // aborts it, and `checkRouteDanger` stops after the place it is busy with, since it tests the
    // signal there.
    const overtaken = new AbortController();
    checkRouteDanger(toJudge, overtaken.signal)
      .then((check) => setMade({ of: toJudge, check }))
      .catch(() => {}); // rejects only when it was overtaken
    return () => overtaken.abort();
  }, [toJudge]);
  // Both comparisons go by identity. New limits or new weather keep `places`, so the old check
  // stays with `isNewest` false; another route brings a new `places`, and its predecessor's alerts
  // disappear at once.
  return {
    check: made?.of.places === toJudge.places ? made.check : null,
    isNewest: made?.of === toJudge,
  };
}

const WIND = ['wind'] as const;

/** Judges the route with all weather on hand, and has what is missing fetched. */
function useRouteAlerts({ waypoints }: CalculatedRoute) {
  // `alertSamplePoints` builds a new array on every call. Without the memo, `useCheck` would take
  // each render for another route.
  const places = useMemo(() => alertSamplePoints(waypoints), [waypoints]);
  const limits = useAlertThresholds((s) => s.thresholds);
  const onHand = useWeatherOnHand();
  // Each new value starts a new check, and `comingDays` rounds it down to the full hour anyway, so
  // a finer step would gain nothing.
  const nowMs = useNow(HOUR_MS);
  const shownMs = useShown((s) => s.at);
  // A forecast file of another sea says nothing of this route.
  const isOfFile = useBeyondFile(places, shownMs, WIND).length < places.length;
  // This picks the mode: with a moment, one point in time is judged per place; with null, seven
  // days are.
  const momentMs = isOfFile ? shownMs : null;
  // The memo is needed because the effect in `useCheck` depends on this object. A new one per
  // render would start a check, whose result renders again, without end.
  const toJudge = useMemo(
    () => ({ places, onHand, limits, nowMs, momentMs }),
    [places, onHand, limits, nowMs, momentMs],
  );
  const { check, isNewest } = useCheck(toJudge);
  const { phase, retry } = usePlaceForecasts(useBeyondFile(places, shownMs, PARTS_TO_JUDGE));
  // Busy means either that forecasts are being fetched or that the check on display was made from
  // an older input.
  return { check, isLoading: phase === 'loading' || !isNewest, retry };
}

/**
 * Counts pairs of place and day: one place with three dangerous days adds 3.
 */
const countOf = ({ alerts }: RouteAlertCheck, severity: RouteForecastAlert['severity']) =>
  alerts.filter((alert) => alert.severity === severity).length;

/**
 * Sums over places, in the same unit as `asked`: one place with 7 unknown days and another with 2
 * give 9.
 */
const unknownDays = ({ unknown }: RouteAlertCheck) => unknown.reduce((sum, { days }) => sum + days.length, 0);

/**
 * `judged` has an entry for each place, day and part, so a single known value is enough to make
 * this false.
 */
const isEmpty = ({ judged }: RouteAlertCheck) => judged.every((known) => known === null);

/** On which of the coming days, and where along the route, the weather reaches the sailor's own limits. */
export function RouteWeatherAlertsPanel({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const language = useContentLanguage();
  const { check, isLoading: isBusy, retry } = useRouteAlerts(route);
  const [editing, setEditing] = useState(false);
  if (!check) {
    return (
      <Section title={t(weather.realTimeAlerts)}>
        <Waiting>{t(weather.fetchingForecasts)}</Waiting>
      </Section>
    );
  }
  // Taken from the check and not from the chart, so the texts name the moment that was judged,
  // even while a newer check is under way.
  const { momentMs } = check;
  // Loading is shown only if the check still has gaps. A fully known route keeps its verdict
  // during a refresh, while `isBusy` still disables the button.
  const isLoading = isBusy && check.unknown.length > 0;
  const unknownCount = unknownDays(check);
  const nothingCame = isEmpty(check);
  const time = momentMs === null ? '' : fullDateText(momentMs, language);
  // The good notice needs both no alerts and no unknown days. The failure replaces the list of
  // gaps when nothing at all was known. Cards with danger come before those with warnings. For the
  // list of gaps, 2 places over 7 days make 14 asked; with 3 unknown, 11 count as judged.
  return (
    <Section
      title={t(weather.realTimeAlerts)}
      note={<Summary check={check} isLoading={isLoading} time={time} />}
    >
      <WeatherOrigins values={check.judged} />
      {isLoading && <Waiting>{t(weather.fetchingForecasts)}</Waiting>}
      {!isLoading && nothingCame && <Failed title={t(weather.fetchError)} onRetry={retry} />}
      {unknownCount === 0 && check.alerts.length === 0 && (
        <Notice signal="good">
          {momentMs === null ? t(weather.noAlertsDetail) : t(weather.noAlertsAt, { time })}
        </Notice>
      )}
      {check.lacksGusts && <p className={styles.soft}>{t(weather.noGusts)}</p>}
      {momentMs === null && !nothingCame && <DaysAtAGlance check={check} />}
      {momentMs !== null && check.alerts.length > 0 && (
        <p className={styles.soft}>{t(weather.onlyMoment, { time })}</p>
      )}
      <div className={styles.cards}>
        {(['danger', 'warning'] as const).flatMap((severity) =>
          check.alerts
            .filter((alert) => alert.severity === severity)
            .map((alert) => <RouteAlertCard key={`${alert.lat} ${alert.lng} ${alert.day}`} alert={alert} />),
        )}
      </div>
      {!isLoading && unknownCount > 0 && !nothingCame && (
        <NotJudged check={check} judged={check.asked - unknownCount} />
      )}
      <div className={styles.buttons}>
        <Button
          size="xs"
          leftSection={<SlidersHorizontal size={14} aria-hidden />}
          aria-expanded={editing}
          onClick={() => setEditing(!editing)}
        >
          {t(weather.thresholds)}
        </Button>
        <Button size="xs" leftSection={<RefreshCw size={14} aria-hidden />} disabled={isBusy} onClick={retry}>
          {t(weather.refreshAlerts)}
        </Button>
      </div>
      {editing && <LimitsEditor />}
    </Section>
  );
}

/** The worst of each day, anywhere along the route. */
function DaysAtAGlance({ check }: { check: RouteAlertCheck }) {
  const language = useContentLanguage();
  return (
    <div className={styles.days}>
      {check.days.map((day) => {
        // An alert of another day yields an empty array, which `flatMap` drops.
        const severities = check.alerts.flatMap((alert) => (alert.day === day ? alert.severity : []));
        // One place with a gap on this day is enough to make the day not fully known.
        const isKnown = check.unknown.every(({ days }) => !days.includes(day));
        const signal = severities.includes('danger') ? 'danger' : severities.length > 0 ? 'warn' : 'good';
        // An alert outweighs a gap: a day with a warning at one place and no data at another stays
        // a warning. Only a day that would otherwise look good loses its colour.
        const isOpen = signal === 'good' && !isKnown;
        return (
          <Chip key={day} signal={isOpen ? undefined : signal}>
            {dayText(utcMs(`${day}T00:00`), language)} {isOpen && UNKNOWN}
          </Chip>
        );
      })}
    </div>
  );
}

function Summary({ check, isLoading, time }: { check: RouteAlertCheck; isLoading: boolean; time: string }) {
  const t = useText();
  const [dangers, warnings] = [countOf(check, 'danger'), countOf(check, 'warning')];
  // The order decides: any danger hides the number of warnings.
  if (dangers > 0) return <Chip signal="danger">{t(weather.alertsDanger, { count: dangers })}</Chip>;
  if (warnings > 0) return <Chip signal="warn">{t(weather.alertsWarning, { count: warnings })}</Chip>;
  // Alerts already found are told during loading, but "clear" or "unknown" could still change, so
  // neither is claimed yet.
  if (isLoading) return null;
  if (check.unknown.length > 0) {
    return <Chip signal="warn">{t(isEmpty(check) ? weather.unknown : weather.partlyUnknown)}</Chip>;
  }
  // Reached only without alerts and without gaps.
  return <Chip signal="good">{time ? t(weather.clearAt, { time }) : t(weather.alertsClear)}</Chip>;
}

/**
 * Has an entry for each `WeatherPart`, gusts included, so the lookup by `lacks` needs no fallback.
 */
const PART_TEXTS = {
  wind: weather.wind,
  gusts: weather.gusts,
  sea: weather.waves,
  pressure: weather.pressure,
};

/** Places that lack the same on the same days stand together. */
function NotJudged({ check, judged }: { check: RouteAlertCheck; judged: number }) {
  const t = useText();
  const language = useContentLanguage();
  // From the wording of a gap to the names of the places that share it, in the order in which they
  // were found.
  const placesOf = new Map<string, string[]>();
  // `lacks` is the union over all of a place's days. If the sea is missing on one day and the
  // pressure on the next, both parts are named for both days.
  for (const { place, days, lacks } of check.unknown) {
    const dates = days.map((day) => dayText(utcMs(`${day}T00:00`), language)).join(', ');
    const parts = lacks.map((part) => t(PART_TEXTS[part])).join(', ');
    // The unknown days are a subset of the checked ones, so equal length means all of them.
    const what = `${days.length === check.days.length ? t(weather.allDays) : dates} (${parts})`;
    placesOf.set(what, [...(placesOf.get(what) ?? []), place.name]);
  }
  return (
    <Notice signal="warn" title={t(weather.judged, { judged, all: check.asked })}>
      {t(weather.notJudged)}
      <ul className={styles.unknown}>
        {[...placesOf].map(([days, names]) => {
          // `asked` is places times days. With 3 places and 7 days it is 21, which is reached only
          // when all 3 names stand in this group.
          const isEverywhere = names.length * check.days.length === check.asked;
          const place = isEverywhere ? t(weather.everywhere) : names.join(', ');
          return <li key={days}>{t(weather.notJudgedAt, { place, days })}</li>;
        })}
      </ul>
    </Notice>
  );
}

/** Pressure below which it is worth a mention. */
const LOW_HPA = 1010;

function RouteAlertCard({ alert }: { alert: RouteForecastAlert }) {
  const t = useText();
  const language = useContentLanguage();
  const { severity, waypointName, day, reasons, forecast } = alert;
  // Each is the worst of its own hour, so the highest wind and the highest waves need not occur
  // together.
  const { windSpeed, windGust, waveHeight, pressure } = forecast;
  // Needs a capital letter, since JSX takes a lower-case name for an HTML element.
  const Icon = signalIcon[SEVERITY_SIGNALS[severity]];
  // The whole card is one button that hands its alert to `showAlert`. Null values are left out,
  // while a real 0 is shown.
  return (
    <button
      type="button"
      className={styles.card}
      style={severityColours(severity)}
      onClick={() => showAlert(alert)}
    >
      <span className={styles.cardHead}>
        <Icon size={16} aria-hidden />
        <b>{waypointName}</b>
        {dayText(utcMs(`${day}T00:00`), language)}
        <MapPin size={14} aria-label={t(weather.showOnChart)} />
      </span>
      <span className={styles.values}>
        {windSpeed !== null && (
          <Scaled colour={windSpeedColor(windSpeed)}>{formatNumber(windSpeed)} kts</Scaled>
        )}
        {windGust !== null && (
          <span>
            {t(weather.gust)} {formatNumber(windGust)} kts
          </span>
        )}
        {waveHeight !== null && (
          <Scaled colour={waveHeightColor(waveHeight)}>{formatNumber(waveHeight)}m</Scaled>
        )}
        {pressure !== null && pressure < LOW_HPA && <span>{formatNumber(pressure)} hPa</span>}
      </span>
      <span className={styles.soft}>{reasons.map(({ text, values }) => t(text, values)).join(' · ')}</span>
    </button>
  );
}

function Scaled({ colour, children }: { colour: string; children: ReactNode }) {
  // The computed key typed as `string` lets a CSS custom property through the type of `style`.
  return (
    <b className="scaled" style={{ ['--scale' as string]: colour }}>
      {children}
    </b>
  );
}
