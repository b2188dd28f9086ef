import { ActionIcon, Button } from '@mantine/core';
import { CircleHelp, RefreshCw } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText, dayText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Failed, Waiting } from '../../core/kit/phases';
import { Chip, Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { findZoneById } from '../../geo/climate/oceanZones';
import { useChosenZoneId } from '../../geo/climate/zoneChoice';
import { limitsAt, useAlertThresholds } from '../alertThresholds';
import { judgedParts, reached } from '../assessmentTexts';
import { useLoadedWeatherForWarnings, usePlaceForecasts } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { SEVERITY_SIGNALS, severityColours } from '../severity';
import {
  type AnomalyForecast,
  type AnomalySeverity,
  type AnomalyType,
  aggregateAnomalySeverity,
  anomaliesAt,
  anomalyGlyph,
  formatPressureChange,
  outlookOf,
  type WeatherAnomaly,
} from './anomalies';
import styles from './anomalies.module.css';
import { anomalyTexts as texts } from './anomalyTexts';

const SHOWN_AT_FIRST = 8;

/** The anomalies panel for the centre of the chosen zone. */
export function ZoneAnomalies() {
  const zone = findZoneById(useChosenZoneId() ?? '');
  return zone && <WeatherAnomalyPanel key={zone.id} lat={zone.lat} lng={zone.lng} />;
}

/** Panel with sudden changes of pressure and wind in the coming days at a place, and the strongest wind to come. */
export function WeatherAnomalyPanel({ lat, lng }: LatLng) {
  const t = useText();
  const language = useContentLanguage();
  const place = useMemo(() => ({ lat, lng }), [lat, lng]);
  const places = useMemo(() => [place], [place]);
  const { phase, retry } = usePlaceForecasts(places);
  const loadedWeather = useLoadedWeatherForWarnings();
  const now = useNow(HOUR_MS);
  const limits = useAlertThresholds((s) => s.thresholds);
  const forecast = useMemo(
    () => anomaliesAt(loadedWeather, place, now, limits),
    [loadedWeather, place, now, limits],
  );
  const { anomalies, comingHours, knownHours, isComplete } = forecast;
  const first = comingHours[0];
  const last = knownHours.at(-1);
  const [explained, setExplained] = useState(true);
  const [showsAll, setShowsAll] = useState(false);
  const worst = aggregateAnomalySeverity(anomalies);
  const isLoading = phase === 'loading';
  const title = (
    <>
      {t(texts.title)} {worst && <Chip signal={SEVERITY_SIGNALS[worst]}>{anomalies.length}</Chip>}
    </>
  );
  const tools = (
    <>
      <Tooltip content={t(texts.explainTitle)}>
        <ActionIcon
          size={28}
          aria-label={t(texts.explainTitle)}
          aria-expanded={explained}
          onClick={() => setExplained(!explained)}
        >
          <CircleHelp size={16} />
        </ActionIcon>
      </Tooltip>
      <ActionIcon size={28} aria-label={t(texts.refresh)} disabled={isLoading} onClick={retry}>
        <RefreshCw size={16} />
      </ActionIcon>
    </>
  );
  return (
    <Section title={title} note={tools}>
      <ComingWind place={place} forecast={forecast} />
      {explained && <Explanation hasFile={knownHours.some(({ wind }) => wind?.source === 'file')} />}
      {!first && isLoading && <Waiting>{t(texts.loading)}</Waiting>}
      {!first && !isLoading && <Failed title={t(texts.noForecast)} onRetry={retry} />}
      {(showsAll ? anomalies : anomalies.slice(0, SHOWN_AT_FIRST)).map((anomaly) => (
        <AnomalyRow key={anomaly.id} anomaly={anomaly} />
      ))}
      {anomalies.length > SHOWN_AT_FIRST && (
        <Button size="xs" onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? t(texts.showLess) : t(texts.showAll, { count: anomalies.length })}
        </Button>
      )}
      {last && !isComplete && !isLoading && (
        <Notice signal="warn">{t(texts.partly, { time: dayAndClockText(last.timeMs, language) })}</Notice>
      )}
      {first && <WeatherOrigins values={[first.wind, first.pressure]} />}
    </Section>
  );
}

const formatTenth = (value: number) => formatNumber(value, value % 1 === 0 ? 0 : 1);

/**
 * The strongest wind to come, compared with the sailor's limits. Green only without anomalies, and if the whole forecast is known
 * and recent.
 */
function ComingWind({ place, forecast }: { place: LatLng; forecast: AnomalyForecast }) {
  const t = useText();
  const language = useContentLanguage();
  const { lat } = place;
  const thresholds = useAlertThresholds((s) => s.thresholds);
  const limits = useMemo(() => limitsAt(thresholds, lat), [thresholds, lat]);
  const now = useNow(HOUR_MS);
  const { anomalies, comingHours, isComplete } = forecast;
  const outlook = useMemo(() => outlookOf(comingHours, limits, now), [comingHours, limits, now]);
  const { strongest, beyondLimits, lacks, isOld } = outlook;
  if (!strongest?.wind) return null;
  const { speed, gust } = strongest.wind.value;
  const isCalm = isComplete && anomalies.length === 0;
  const isClear = isCalm && lacks.length === 0 && !isOld;
  const reasons = beyondLimits?.reasons.map(({ text, values }) => t(text, values)).join(' · ') ?? '';
  return (
    <Notice signal={beyondLimits ? SEVERITY_SIGNALS[beyondLimits.severity] : isClear ? 'good' : 'info'}>
      {isCalm && <div>{t(texts.noAnomalies)}</div>}
      <div>
        {t(gust === null ? texts.strongest : texts.strongestWithGusts, {
          place: formatLatLng(place.lat, place.lng, 1),
          speed: formatTenth(speed),
          gust: gust === null ? '' : formatTenth(gust),
          time: dayAndClockText(strongest.timeMs, language),
        })}
      </div>
      {beyondLimits && <div>{t(reached[beyondLimits.severity], { reasons })}</div>}
      {lacks.length > 0 && (
        <div>{t(texts.lacks, { parts: lacks.map((part) => t(judgedParts[part])).join(', ') })}</div>
      )}
      {isOld && <div>{t(texts.isOld)}</div>}
    </Notice>
  );
}

function AnomalyRow({ anomaly }: { anomaly: WeatherAnomaly }) {
  const t = useText();
  const language = useContentLanguage();
  const { type, severity, title, description, time, data } = anomaly;
  const [day = '', clock] = time.split('T');
  const { pressureChange, pressure } = data;
  const value =
    pressureChange !== undefined
      ? ` (${formatPressureChange(pressureChange)})`
      : pressure !== undefined
        ? ` (${formatNumber(pressure, 1)} hPa)`
        : '';
  return (
    <div className={styles.anomaly} style={severityColours(severity)}>
      <span className={styles.glyph} aria-hidden>
        {anomalyGlyph(type)}
      </span>
      <div>
        <b style={{ color: 'var(--signal)' }}>{t(title)}</b>{' '}
        <span className={kit.note}>
          {dayText(utcMs(`${day}T00:00`), language)}
          {clock ? `, ${clock} UTC` : `, ${t(texts.largestFall)}`}
        </span>
        <div>
          {t(description)}
          {value}
        </div>
      </div>
    </div>
  );
}

const LEGEND: readonly { type: AnomalyType; severity: AnomalySeverity; text: keyof typeof texts }[] = [
  { type: 'depression_forming', severity: 'danger', text: 'explainDepression' },
  { type: 'sustained_low_pressure', severity: 'warning', text: 'explainLowPressure' },
  { type: 'frontal_passage', severity: 'warning', text: 'explainFront' },
  { type: 'wind_escalation', severity: 'warning', text: 'explainWind' },
  { type: 'rapid_pressure_rise', severity: 'info', text: 'explainRise' },
  { type: 'squall_risk', severity: 'warning', text: 'explainSquall' },
];

function Explanation({ hasFile }: { hasFile: boolean }) {
  const t = useText();
  return (
    <div className={`${kit.note} ${styles.legend}`}>
      <p style={{ margin: 0 }}>
        {t(texts.explainText, { forecast: t(hasFile ? texts.ofFile : texts.ofService) })}
      </p>
      {LEGEND.map(({ type, severity, text }) => (
        <div key={type} className={styles.alert} style={severityColours(severity)}>
          <span className={styles.glyph} aria-hidden>
            {anomalyGlyph(type)}
          </span>
          {t(texts[text])}
        </div>
      ))}
    </div>
  );
}
