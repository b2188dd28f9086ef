import { useElementSize } from '@mantine/hooks';
import { useState } from 'react';
import { utcMs } from '../../common/utcTime';
import type { WorstValues } from '../ahead/danger/legDays';
import { formatCount, formatDate, formatNumber } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { dayText } from '../core/i18n/times';
import chart from '../core/kit/chart/chart.module.css';
import { LimitLines, ValueLines } from '../core/kit/chart/chartParts';
import { UNKNOWN } from '../core/kit/Figures';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { fromTo } from '../planning/routes/fromTo';
import { type AlertThresholds, useAlertThresholds } from '../weather/alertThresholds';
import styles from './briefing.module.css';
import { legWeather as texts } from './briefingTexts';
import { LEG_CHART_HEIGHT, legChart } from './legChart';
import { type LegWeatherSummary, worstDayMet } from './legWeather';

/** A chart and a table of the coming days' weather for each leg, with the sailor's own limits. */
export function WeatherByLegSection({ legs }: { legs: readonly LegWeatherSummary[] }) {
  const t = useText();
  const limits = useAlertThresholds((s) => s.thresholds);
  return (
    <Section title={t(texts.title)}>
      <LegWeatherLegend />
      {legs.map((leg) => (
        <LegWeather key={leg.legIndex} leg={leg} limits={limits} />
      ))}
    </Section>
  );
}

function LegWeatherLegend() {
  const t = useText();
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
          <rect width={12} height={12} className={styles.boatThere} stroke="var(--chosen)" />
        </svg>
        {t(texts.boatThere)}
      </span>
    </div>
  );
}

type LegDays = LegWeatherSummary['days'];

function LegWeather({ leg, limits }: { leg: LegWeatherSummary; limits: AlertThresholds }) {
  const t = useText();
  const [chosenDate, setChosenDate] = useState<string | null>(null);
  const { from, to, distanceNm, days } = leg;
  const chosenDay = days.find(({ day }) => day === chosenDate) ?? worstDayMet(days, limits) ?? days[0];
  const isUnknown = days.every(({ onLeg }) => onLeg.windKn === null && onLeg.wavesM === null);
  const head = (
    <div className={styles.legHead}>
      <b>{fromTo(from, to)}</b>
      <span className={kit.note}>{formatCount(distanceNm)} NM</span>
    </div>
  );
  if (!chosenDay || isUnknown) {
    return (
      <div className={styles.leg}>
        {head}
        <p className={kit.note}>{t(chosenDay ? texts.nothing : texts.notReached)}</p>
      </div>
    );
  }
  return (
    <section className={styles.leg} aria-label={fromTo(from, to)}>
      {head}
      <LegChart days={days} limits={limits} chosenDate={chosenDay.day} onChoose={setChosenDate} />
      <DayValues day={chosenDay} />
    </section>
  );
}

interface LegChartProps {
  days: LegDays;
  limits: AlertThresholds;
  chosenDate: string;
  onChoose(date: string): void;
}

/** The curves of a leg, with a button over the column of each day. */
function LegChart({ days, limits, chosenDate, onChoose }: LegChartProps) {
  const language = useContentLanguage();
  const { ref, width } = useElementSize();
  const shapes = legChart(days, limits, width);
  return (
    <div ref={ref} className={styles.chart}>
      <svg className={chart.chart} width={width} height={LEG_CHART_HEIGHT} aria-hidden>
        {shapes.boatThere.map(({ day, ...band }) => (
          <rect key={day} {...band} className={styles.boatThere} />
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
        {days.map(({ day }) => {
          const dayMs = utcMs(`${day}T00:00`);
          return (
            <button
              key={day}
              type="button"
              aria-label={dayText(dayMs, language)}
              aria-pressed={day === chosenDate}
              onPointerEnter={() => onChoose(day)}
              onClick={() => onChoose(day)}
            >
              {formatDate(dayMs, { weekday: 'short', day: 'numeric', timeZone: 'UTC' }, language)}
            </button>
          );
        })}
      </div>
    </div>
  );
}

/** The worst values of a day: where the boat is, and anywhere on the leg. */
function DayValues({ day: { day, met, onLeg, isKnown } }: { day: LegDays[number] }) {
  const t = useText();
  const language = useContentLanguage();
  return (
    <table className={styles.values}>
      <thead>
        <tr>
          <th>
            {dayText(utcMs(`${day}T00:00`), language)}
            {!isKnown && ` (${t(texts.partly)})`}
          </th>
          <th>{t(texts.wind)}</th>
          <th>{t(texts.gusts)}</th>
          <th>{t(texts.waves)}</th>
          <th>hPa</th>
          <th>{t(texts.comfort)}</th>
        </tr>
      </thead>
      <tbody>
        {met && <ValuesRow name={t(texts.youMeet)} values={met} />}
        <ValuesRow name={t(texts.worstOnLeg)} values={onLeg} />
      </tbody>
    </table>
  );
}

function ValuesRow({ name, values }: { name: string; values: WorstValues }) {
  const { windKn, gustKn, wavesM, pressureHpa, comfort } = values;
  const rounded = (value: number | null, unit = '') =>
    value === null ? UNKNOWN : `${Math.round(value)}${unit}`;
  return (
    <tr>
      <th scope="row">{name}</th>
      <td>{rounded(windKn, ' kts')}</td>
      <td>{rounded(gustKn, ' kts')}</td>
      <td>{wavesM === null ? UNKNOWN : `${formatNumber(wavesM, 1)} m`}</td>
      <td>{rounded(pressureHpa)}</td>
      <td>{rounded(comfort, '/100')}</td>
    </tr>
  );
}
