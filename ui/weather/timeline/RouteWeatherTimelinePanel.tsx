import { Button, NumberInput, Progress } from '@mantine/core';
import { ChevronDown, ChevronUp, ListTree, TriangleAlert } from 'lucide-react';
import { type ReactNode, useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { formatDaysHours } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Chip, type Signal, signalIcon } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useAlertThresholds } from '../alertThresholds';
import { usePlaceForecasts, useWeatherAt } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import type { WeatherHere } from '../at/weatherAt';
import { type PassedLimit, passedLimits, type WeatherToJudge } from '../passedLimits';
import {
  buildRouteWeatherTimeline,
  type Comfort,
  compareDepartureTimes,
  departureLabel,
  type RouteWeatherSample,
  windFromArrow,
} from './routeWeather';
import { timeline } from './texts';
import styles from './timeline.module.css';

type Waypoint = LatLng & { name?: string };

interface RouteWeatherTimelinePanelProps {
  waypoints: readonly Waypoint[];
  avgSpeedKts?: number;
}

const LAST_DEPARTURE_MS = 42 * HOUR_MS;

const COMFORT_SIGNAL: Record<Comfort, Signal | undefined> = {
  good: 'good',
  moderate: undefined,
  rough: 'warn',
  dangerous: 'danger',
};

/** Any speed that a boat can keep up on a passage. */
const isSpeed = (value: unknown): value is number => typeof value === 'number' && value > 0 && value < 50;

/** The weather at each waypoint of the route when the boat gets there, if it left now. */
export function RouteWeatherTimelinePanel(props: RouteWeatherTimelinePanelProps) {
  const { waypoints, avgSpeedKts = 6 } = props;
  const t = useText();
  const [open, setOpen] = useState(false);
  const [speedKn, setSpeedKn] = useState(avgSpeedKts);
  const [comparing, setComparing] = useState(false);
  const [nowMs, setNowMs] = useState(Date.now);
  const weatherAt = useWeatherAt();
  const lacking = useMemo(() => {
    const starts = comparing ? [nowMs, nowMs + LAST_DEPARTURE_MS] : [nowMs];
    const samples = starts.flatMap((ms) => buildRouteWeatherTimeline(waypoints, weatherAt, speedKn, ms));
    return samples.filter(({ comfort }) => comfort === null).map(({ waypoint }) => waypoint);
  }, [waypoints, weatherAt, speedKn, comparing, nowMs]);
  usePlaceForecasts(open ? lacking : []);
  if (waypoints.length < 2) return null;

  const samples = buildRouteWeatherTimeline(waypoints, weatherAt, speedKn, nowMs);
  const warns = samples.some(({ alerts }) => alerts.length > 0);
  const toggle = () => {
    setNowMs(Date.now());
    setOpen(!open);
  };
  return (
    <section className={styles.panel}>
      <Button
        leftSection={warns ? <TriangleAlert size={16} color="var(--warn)" /> : <ListTree size={16} />}
        rightSection={open ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
        aria-expanded={open}
        onClick={toggle}
      >
        {t(timeline.title)}
      </Button>
      {open && (
        <>
          <NumberInput
            className={styles.speed}
            label={t(timeline.avgSpeed)}
            suffix=" kts"
            min={1}
            max={30}
            step={0.5}
            value={speedKn}
            onChange={(value) => isSpeed(value) && setSpeedKn(value)}
          />
          <Samples samples={samples} />
          <Button
            rightSection={comparing ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
            aria-expanded={comparing}
            onClick={() => setComparing(!comparing)}
          >
            {t(timeline.departureWindows)}
          </Button>
          {comparing && <Departures scores={compareDepartureTimes(waypoints, weatherAt, speedKn, nowMs)} />}
        </>
      )}
    </section>
  );
}

/** "36.5" hours are "1d13h". */
function etaText(hours: number): string {
  return hours < 24 ? `${formatNumber(hours, 1)}h` : formatDaysHours(hours);
}

function Samples({ samples }: { samples: readonly RouteWeatherSample<Waypoint>[] }) {
  const t = useText();
  if (samples.every(({ weather }) => !weather.wind && !weather.sea)) {
    return <p className={styles.soft}>{t(timeline.noData)}</p>;
  }
  return (
    <>
      <table className={styles.table}>
        <thead>
          <tr>
            <th>{t(timeline.arrival)}</th>
            <th>{t(timeline.waypoint)}</th>
            <th>{t(timeline.wind)}</th>
            <th>{t(timeline.waves)}</th>
            <th>{t(timeline.pressure)}</th>
            <th>{t(timeline.comfort)}</th>
          </tr>
        </thead>
        <tbody>
          {samples.map((sample, i) => (
            <tr key={i}>
              <td>
                {etaText(sample.etaHours)} <small>{utcText(sample.etaMs).slice(11)}</small>
              </td>
              <td className={styles.name}>{sample.waypoint.name || `WP${i + 1}`}</td>
              <Readings weather={sample.weather} />
              <td>
                <ComfortChip sample={sample} />
              </td>
            </tr>
          ))}
        </tbody>
      </table>
      <small className={styles.soft}>{t(timeline.zone)}</small>
      <WeatherOrigins values={samples.flatMap(({ weather }) => [weather.wind, weather.sea])} />
    </>
  );
}

/** Wind, waves and pressure, marked where they pass the sailor's own limits. */
function Readings({ weather: { wind, sea, pressure } }: { weather: WeatherHere }) {
  const limits = useAlertThresholds((s) => s.thresholds);
  const judged: WeatherToJudge = {
    windKn: wind?.value.speed,
    gustKn: wind?.value.gust,
    wavesM: sea?.value.height,
    pressureHpa: pressure?.value,
  };
  const passed = passedLimits(judged, limits);
  const by = (...kinds: PassedLimit['by'][]) => passed.filter((limit) => kinds.includes(limit.by));
  return (
    <>
      <Reading passed={by('windKn', 'gustKn')}>
        {wind && `${windFromArrow(wind.value.direction)} ${Math.round(wind.value.speed)} kts`}
      </Reading>
      <Reading passed={by('wavesM')}>{sea && `${formatNumber(sea.value.height, 1)} m`}</Reading>
      <Reading passed={by('pressureHpa')}>{pressure && Math.round(pressure.value)}</Reading>
    </>
  );
}

const LIMIT_TEXTS = {
  windKn: timeline.windLimit,
  gustKn: timeline.gustLimit,
  wavesM: timeline.wavesLimit,
  pressureHpa: timeline.pressureLimit,
};

function Reading({ passed, children }: { passed: readonly PassedLimit[]; children: ReactNode }) {
  const t = useText();
  const worst = passed.find(({ signal }) => signal === 'danger') ?? passed[0];
  if (!worst) return <td>{children ?? UNKNOWN}</td>;
  const Icon = signalIcon[worst.signal];
  const text = passed.map(({ by, limit }) => t(LIMIT_TEXTS[by], { limit })).join('\n');
  return (
    <td>
      <Tooltip content={text}>
        <span className={styles.passed} style={{ color: `var(--${worst.signal})` }}>
          <Icon size={12} role="img" aria-label={text} /> {children}
        </span>
      </Tooltip>
    </td>
  );
}

function ComfortChip({ sample: { comfort, alerts } }: { sample: RouteWeatherSample }) {
  const t = useText();
  if (!comfort) return UNKNOWN;
  const signal = COMFORT_SIGNAL[comfort] ?? (alerts.length > 0 ? 'warn' : undefined);
  return (
    <Tooltip content={alerts.map((alert) => t(timeline[alert])).join('\n')}>
      <span>
        <Chip signal={signal}>{t(timeline[comfort])}</Chip>
      </span>
    </Tooltip>
  );
}

function Departures({ scores }: { scores: ReturnType<typeof compareDepartureTimes> }) {
  const t = useText();
  return (
    <>
      {scores.map(({ offsetHours, result }) => (
        <div key={offsetHours} className={styles.departure}>
          <span>{offsetHours === 0 ? t(timeline.now) : departureLabel(offsetHours)}</span>
          {result ? (
            <>
              <Progress
                value={result.score}
                color={result.score > 70 ? 'green' : result.score > 40 ? 'orange' : 'red'}
                size={6}
                aria-label={t(timeline.departureWindows)}
              />
              <b>{result.score}</b>
              <span className={styles.soft}>
                {result.maxWindKn} kts · {result.maxWavesM} m
              </span>
            </>
          ) : (
            <span className={`${styles.soft} ${styles.unknown}`}>{t(timeline.unknownWindow)}</span>
          )}
        </div>
      ))}
      <small className={styles.soft}>{t(timeline.windowHint)}</small>
    </>
  );
}
