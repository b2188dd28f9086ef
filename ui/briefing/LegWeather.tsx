/*
 * Draws one chart and one small table for each leg, from summaries by day that the caller
 * supplies. The section reads the alert limits once and passes them to each chart, where they
 * become limit lines and also go into the shapes from legChart. Each chart keeps its own chosen
 * day, which the day buttons set and the table below follows. A leg without days or without wind
 * and wave values gets a sentence instead of a chart.
 */
import { useElementSize } from '@mantine/hooks';
import { useState } from 'react';
import { utcMs } from '../../common/utcTime';
import type { WorstValues } from '../ahead/danger/legDays';
import { formatDate, formatNumber } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { dayText } from '../core/i18n/times';
import chart from '../core/kit/chart/chart.module.css';
import { LimitLines, ValueLines } from '../core/kit/chart/chartParts';
import { UNKNOWN } from '../core/kit/Figures';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { type AlertThresholds, useAlertThresholds } from '../weather/alertThresholds';
import styles from './briefing.module.css';
import { legWeather as texts } from './briefingTexts';
import { LEG_CHART_HEIGHT, legChart } from './legChart';
import type { LegWeatherSummary } from './legWeather';

/** The coming days on each leg, against the sailor's own limits. */
export function WeatherByLegSection({ legs }: { legs: readonly LegWeatherSummary[] }) {
  const t = useText();
  const limits = useAlertThresholds((s) => s.thresholds);
  return (
    <Section title={t(texts.title)}>
      <LegWeatherLegend />
      {legs.map((leg) => (
        <LegWeatherChart key={leg.legIndex} leg={leg} limits={limits} />
      ))}
    </Section>
  );
}

/**
 * The samples use the same classes and colour variables as the chart, so a change of style there
 * has to be made here too.
 */
function LegWeatherLegend() {
  const t = useText();
  // Without a stroke the colour is left to the class. Wind passes one because its pieces in the
  // chart are coloured by signal; the key shows the good one.
  const line = (className: string | undefined, stroke?: string) => (
    <svg width={20} height={8} aria-hidden>
      <path d="M0 4H20" className={className} stroke={stroke} />
    </svg>
  );
  return (
    <div className={kit.keys}>
      <span>
        {line(styles.wind, 'var(--good)')} {t(texts.wind)}
      </span>
      <span>
        {line(styles.waves)} {t(texts.waves)}
      </span>
      <span>
        {line(styles.pressure)} {t(texts.pressure)}
      </span>
      <span>
        <svg width={12} height={8} aria-hidden>
          <rect width={12} height={8} fill="var(--good)" />
        </svg>
        {t(texts.comfort)}
      </span>
      <span>
        <svg width={12} height={12} aria-hidden>
          <rect width={12} height={12} className={styles.aboard} stroke="var(--chosen)" />
        </svg>
        {t(texts.aboard)}
      </span>
    </div>
  );
}

/**
 * Pointing at a day or pressing it chooses it, and it stays chosen when the pointer leaves. The
 * table then shows what the boat meets that day, if anything, above the worst on the whole leg.
 */
function LegWeatherChart({ leg, limits }: { leg: LegWeatherSummary; limits: AlertThresholds }) {
  const t = useText();
  const language = useContentLanguage();
  const { ref, width } = useElementSize();
  // Holds the day itself and not its index, so a newer list of days can't silently move the choice
  // to another day.
  const [chosenDay, setChosenDay] = useState<string | null>(null);
  const { from, to, distanceNm, days } = leg;
  // The chosen day if it is still in the list, else the first day on which the boat meets weather
  // here, else the first day. With three days of which only the second has met, the table opens on
  // the second. Only an empty list leaves this undefined.
  const chosen = days.find(({ day }) => day === chosenDay) ?? days.find(({ met }) => met !== null) ?? days[0];
  const head = (
    <div className={styles.legHead}>
      <b>
        {from} → {to}
      </b>
      <span className={kit.note}>{distanceNm.toFixed(0)} nm</span>
    </div>
  );
  // One value is enough for a chart: a day with waves of 1.2 m and no wind still counts. Pressure,
  // gusts or comfort alone don't.
  if (!chosen || days.every(({ onLeg }) => onLeg.windKn === null && onLeg.wavesM === null)) {
    // Days without values and a leg without any days are different cases, so each has its own
    // sentence.
    return (
      <div className={styles.leg}>
        {head}
        <p className={kit.note}>{t(chosen ? texts.nothing : texts.notReached)}</p>
      </div>
    );
  }
  // Comes after the early return, so legChart gets at least one day here. The width is the
  // measured one, and the shapes follow when it changes.
  const shapes = legChart(days, limits, width);
  // Midnight at the start of the day. The buttons format it in UTC, because a local zone west of
  // Greenwich would show midnight of the 4th as the 3rd.
  const dayMs = (day: string) => utcMs(`${day}T00:00`);
  return (
    <section className={styles.leg} aria-label={`${from} → ${to}`}>
      {head}
      <div ref={ref} className={styles.chart}>
        <svg className={chart.chart} width={width} height={LEG_CHART_HEIGHT} aria-hidden>
          {shapes.aboard.map(({ day, ...band }) => (
            <rect key={day} {...band} className={styles.aboard} />
          ))}
          <ValueLines plot={shapes.plot} values={shapes.scaleKn} />
          <LimitLines
            plot={shapes.plot}
            limits={[
              { value: limits.windSpeedWarn, signal: 'warn' },
              { value: limits.windSpeedDanger, signal: 'danger' },
            ]}
          />
          <path d={shapes.pressure} className={styles.pressure} />
          <path d={shapes.waves} className={styles.waves} />
          {shapes.wind.map(({ d, signal, day }) => (
            <path key={day} d={d} className={styles.wind} stroke={`var(--${signal})`} />
          ))}
          {shapes.dots.map(({ x, y, signal, day }) => (
            <circle key={day} cx={x} cy={y} r={3} fill={`var(--${signal})`} />
          ))}
          {shapes.comfort.map(({ signal, day, ...bar }) => (
            <rect key={day} {...bar} fill={`var(--${signal})`} />
          ))}
        </svg>
        <div className={styles.days}>
          {days.map(({ day }) => (
            <button
              key={day}
              type="button"
              aria-label={dayText(dayMs(day), language)}
              aria-pressed={day === chosen.day}
              onPointerEnter={() => setChosenDay(day)}
              onClick={() => setChosenDay(day)}
            >
              {formatDate(dayMs(day), { weekday: 'short', day: 'numeric', timeZone: 'UTC' }, language)}
            </button>
          ))}
        </div>
      </div>
      <table className={styles.values}>
        <thead>
          <tr>
            <th>
              {dayText(dayMs(chosen.day), language)}
              {!chosen.isKnown && ` (${t(texts.partly)})`}
            </th>
            <th>{t(texts.wind)}</th>
            <th>{t(texts.gusts)}</th>
            <th>{t(texts.waves)}</th>
            <th>hPa</th>
            <th>{t(texts.comfort)}</th>
          </tr>
        </thead>
        <tbody>
          {chosen.met && <Values name={t(texts.youMeet)} values={chosen.met} />}
          <Values name={t(texts.worstOnLeg)} values={chosen.onLeg} />
        </tbody>
      </table>
    </section>
  );
}

/**
 * One row of the table, used for both the met and the worst values so that their columns match the
 * head.
 */
function Values({ name, values }: { name: string; values: WorstValues }) {
  const { windKn, gustKn, wavesM, pressureHpa, comfort } = values;
  // Only null counts as unknown, so a calm of 0 prints as "0 kts" and 17.6 as "18 kts". Pressure
  // passes no unit because its column head has it. Waves don't use this: whole metres would make
  // 0.6 and 1.4 look alike.
  const whole = (value: number | null, unit = '') =>
    value === null ? UNKNOWN : `${Math.round(value)}${unit}`;
  return (
    <tr>
      <th scope="row">{name}</th>
      <td>{whole(windKn, ' kts')}</td>
      <td>{whole(gustKn, ' kts')}</td>
      <td>{wavesM === null ? UNKNOWN : `${formatNumber(wavesM, 1)} m`}</td>
      <td>{whole(pressureHpa)}</td>
      <td>{whole(comfort, '/100')}</td>
    </tr>
  );
}
