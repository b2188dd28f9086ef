/*
 * Draws a table of three days by eight three-hour columns, with the strongest wind and gust in
 * each cell. PlaceWind asks for the place's forecast, has hourlyWeather turn the loaded weather
 * into hours, and has windByDays group these into days; Day and Wind only draw the result. The
 * clock's time and offset go into both the grouping and the row names, so the two must come from
 * the same reading of the clock.
 */
import { ArrowUp } from 'lucide-react';
import { type CSSProperties, useMemo } from 'react';
import { compass8 } from '../../../common/compass';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { CardPlace } from '../../core/feature';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { daysFromToday, dayText } from '../../core/i18n/times';
import { UNKNOWN } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Failed, Waiting } from '../../core/kit/phases';
import { windSpeedColor } from '../../core/map/colourScales';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { useAlertThresholds } from '../alertThresholds';
import { useLoadedWeatherForWarnings, usePlaceForecasts } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { hourlyWeather } from '../at/weatherAt';
import styles from './placeWind.module.css';
import { placeWind as texts } from './placeWindTexts';
import { useCardClock } from './useCardClock';
import { STEP_H, type WindCell, type WindDay, windByDays } from './windByDays';

/**
 * The last cell can end 75 hours from now: at 21:00 the table starts with tomorrow, 3 hours ahead,
 * and runs for 72. Four days cover that.
 */
const HOURS = 4 * 24;

/**
 * In the card of a harbour or town: the wind of today and the next two days, from the place's own forecast. The
 * days are those of the card's clock.
 */
export function PlaceWind({ place: { lat, lng } }: { place: CardPlace }) {
  const t = useText();
  const { now, offsetMs, zone } = useCardClock();
  // Rounded down, so that the hour now running is asked for too, and the hours below aren't built
  // anew whenever the clock moves on within it.
  const thisHour = Math.floor(now / HOUR_MS) * HOUR_MS;
  const place = useMemo(() => [{ lat, lng }], [lat, lng]);
  const { phase, retry } = usePlaceForecasts(place);
  const isOffline = useOfflineStatus((s) => !s.online);
  const loadedWeather = useLoadedWeatherForWarnings();
  const hours = useMemo(() => {
    // A GRIB file, which can be old and coarse, only helps where the place's own forecast can't be fetched.
    const sources = phase === 'ready' ? { ...loadedWeather, file: null } : loadedWeather;
    return hourlyWeather(sources, { lat, lng }, thisHour, HOURS);
  }, [loadedWeather, phase, lat, lng, thisHour]);
  const limits = useAlertThresholds((s) => s.thresholds);
  const days = useMemo(() => windByDays(hours, now, offsetMs, limits), [hours, now, offsetMs, limits]);
  // Cells that have passed or are partly unknown are null as well, so this can hold although some
  // hours have a wind. A single filled cell is enough to show the table, even while the fetch is
  // running or after it failed.
  if (days.every(({ cells }) => cells.every((cell) => cell === null))) {
    if (phase === 'loading') return <Waiting lines={3}>{t(texts.loading)}</Waiting>;
    return <Failed isOffline={isOffline} title={t(texts.failed)} onRetry={retry} />;
  }
  return (
    <Section title={t(texts.wind)} note={t(texts.units, { zone })}>
      <table className={styles.days}>
        <thead>
          <tr>
            <td />
            {days[0]?.cells.map((_, i) => (
              <th key={i} scope="col">
                {String(i * STEP_H).padStart(2, '0')}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {days.map((day) => (
            <Day key={day.timeMs} day={day} now={now} offsetMs={offsetMs} />
          ))}
        </tbody>
      </table>
      <WeatherOrigins values={hours.map(({ wind }) => wind)} />
    </Section>
  );
}

function Day({ day, now, offsetMs }: { day: WindDay; now: number; offsetMs: number }) {
  const t = useText();
  const language = useContentLanguage();
  const timeMs = day.timeMs + offsetMs; // midnight by the table's clock, written as if it were UTC
  // With an offset, both times are shifted to the table's clock before whole days are counted: at
  // 22:00 there, the first row is the next midnight, which gives 1.
  const daysAhead = offsetMs
    ? Math.floor(timeMs / DAY_MS) - Math.floor((now + offsetMs) / DAY_MS)
    : daysFromToday(timeMs, now);
  // Only 0 and 1 have a name. Any other index finds nothing, and the row shows its date alone.
  const name = [texts.today, texts.tomorrow][daysAhead ?? -1];
  return (
    <tr>
      <th scope="row">
        {name && <b>{t(name)}</b>}
        <small>{dayText(timeMs, language)}</small>
      </th>
      {day.cells.map((cell, i) => (
        <td key={i}>{cell ? <Wind cell={cell} /> : <small>{UNKNOWN}</small>}</td>
      ))}
    </tr>
  );
}

/**
 * The icon points up, so adding 180 turns it to where the wind blows: from 270 it is rotated by
 * 450 degrees, which points right, to the east.
 */
function Wind({ cell: { speedKn, fromDeg, gustKn } }: { cell: WindCell }) {
  const t = useText();
  const speed = Math.round(speedKn);
  const from = formatLetters(compass8(fromDeg));
  return (
    <>
      <ArrowUp
        size={14}
        style={{ rotate: `${Math.round(fromDeg + 180)}deg` }}
        aria-label={t(texts.cell, { speed, from })}
      />
      <b className="scaled" style={{ '--scale': windSpeedColor(speedKn, false) } as CSSProperties}>
        {speed}
      </b>
      <small>{gustKn === null ? UNKNOWN : Math.round(gustKn)}</small>
    </>
  );
}
