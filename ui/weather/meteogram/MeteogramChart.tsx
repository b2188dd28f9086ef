import { useElementSize } from '@mantine/hooks';
import { type KeyboardEvent, type PointerEvent, useMemo, useState } from 'react';
import { compass8 } from '../../../common/compass';
import { utcDate } from '../../../common/utcTime';
import { formatDate, formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { UNKNOWN } from '../../core/kit/Figures';
import type { WeatherHour } from '../at/weatherAt';
import styles from './meteogram.module.css';
import { linePath, type MeteogramLayout, meteogramLayout } from './meteogramLayout';
import { meteogram } from './texts';

/** Wind, pressure and rain, hour by hour; the pointer or the arrow keys read out one hour. */
export function MeteogramChart({ hours }: { hours: readonly WeatherHour[] }) {
  const t = useText();
  const { ref, width } = useElementSize();
  const layout = useMemo(() => meteogramLayout(hours, width || undefined), [hours, width]);
  const [chosen, setChosen] = useState<number | null>(null);
  const hour = chosen === null ? undefined : hours[chosen];

  const onPointer = (event: PointerEvent<SVGSVGElement>) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    setChosen(layout.hourAt(((event.clientX - left) / width) * layout.width));
  };
  const onKey = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    setChosen(Math.max(0, Math.min(hours.length - 1, (chosen ?? -1) + step)));
  };
  return (
    <div ref={ref}>
      <svg
        className={styles.chart}
        viewBox={`0 0 ${layout.width} ${layout.height}`}
        role="img"
        aria-label={t(meteogram.title)}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys go from hour to hour
        tabIndex={0}
        onKeyDown={onKey}
        onPointerMove={onPointer}
        onPointerDown={onPointer}
        onPointerLeave={() => setChosen(null)}
      >
        <MeteogramDrawing hours={hours} layout={layout} />
        {hour && <Cursor hour={hour} layout={layout} />}
      </svg>
      <p className={styles.readout} aria-live="polite">
        {hour ? <Readout hour={hour} /> : t(meteogram.hoverHint)}
      </p>
      <p className={styles.legend}>
        {(['wind', 'gust', 'pressure', 'precip'] as const).map((series) => (
          <span key={series} className={styles[series]}>
            {t(meteogram[series])}
          </span>
        ))}
        <small>{t(meteogram.zone)}</small>
      </p>
    </div>
  );
}

interface DrawingProps {
  hours: readonly WeatherHour[];
  layout: MeteogramLayout;
}

const speedOf = ({ wind }: WeatherHour) => wind?.value.speed;
const gustOf = ({ wind }: WeatherHour) => wind?.value.gust;
const pressureOf = ({ pressure }: WeatherHour) => pressure?.value;

const scaled = (value: number | null | undefined, scale: (value: number) => number) =>
  value == null ? null : scale(value);

const WIND_STEP = 10;
/** Hours from one arrow to the next, and where they have less room. */
const ARROW_EVERY = 6;
const FEW_ARROWS_EVERY = 12;
const NARROW_PX = 640;

/** Hours that begin a UTC day, the first one included. */
function dayStarts(hours: readonly WeatherHour[]): WeatherHour[] {
  const dayOf = ({ timeMs }: WeatherHour) => utcDate(timeMs);
  return hours.filter((hour, i) => i === 0 || dayOf(hour) !== dayOf(hours[i - 1] as WeatherHour));
}

function MeteogramDrawing({ hours, layout }: DrawingProps) {
  const { wind, direction, pressure, x, windY, pressureY, width } = layout;
  const bottom = pressure.top + pressure.height;
  const day = (timeMs: number) => formatDate(timeMs, { weekday: 'short', day: '2-digit', timeZone: 'UTC' });
  const line = (scale: (value: number) => number, read: (hour: WeatherHour) => number | null | undefined) =>
    hours.map((hour) => [x(hour), scaled(read(hour), scale)] as const);
  const winds = line(windY, speedOf);
  const [first, last] = [winds[0]?.[0] ?? 0, winds.at(-1)?.[0] ?? 0];
  const lines = Array.from({ length: Math.floor(layout.maxWind / WIND_STEP) + 1 }, (_, i) => i * WIND_STEP);
  const arrowEvery = width < NARROW_PX ? FEW_ARROWS_EVERY : ARROW_EVERY;
  const barWidth = Math.max(1, (last - first) / hours.length - 0.5);
  return (
    <>
      {dayStarts(hours).map((hour) => (
        <g key={hour.timeMs}>
          <path className={styles.day} d={`M${x(hour)} ${wind.top}V${bottom}`} />
          <text x={x(hour) + 3} y={12}>
            {day(hour.timeMs)}
          </text>
        </g>
      ))}
      {lines.map((knots) => (
        <g key={knots}>
          <path className={styles.line} d={`M44 ${windY(knots)}H${width - 44}`} />
          <text className={styles.axis} x={38} y={windY(knots) + 4}>
            {knots}
          </text>
        </g>
      ))}
      <text className={styles.axis} x={38} y={12}>
        kn
      </text>
      <path className={styles.windArea} d={linePath(winds, wind.top + wind.height)} />
      <path className={styles.gust} d={linePath(line(windY, gustOf))} />
      <path className={styles.wind} d={linePath(winds)} />

      {hours
        .filter((hour, i) => i % arrowEvery === 0 && hour.wind)
        .map((hour) => (
          <path
            key={hour.timeMs}
            className={styles.arrow}
            transform={`translate(${x(hour)} ${direction.top + direction.height / 2}) rotate(${(hour.wind?.value.direction ?? 0) + 180})`}
            d="M0 9V-9M-4 -3L0 -9L4 -3"
          />
        ))}

      {hours.map((hour) => {
        const height = ((hour.rain?.value ?? 0) / layout.maxRain) * pressure.height * 0.6;
        return (
          height > 0 && (
            <rect
              key={hour.timeMs}
              className={styles.precip}
              x={x(hour) - barWidth / 2}
              y={bottom - height}
              width={barWidth}
              height={height}
            />
          )
        );
      })}
      <path className={styles.pressure} d={linePath(line(pressureY, pressureOf))} />
      <path className={styles.line} d={`M44 ${bottom}H${width - 44}`} />
      <text x={width - 40} y={pressure.top + 4}>
        {Math.round(layout.maxPressure)}
      </text>
      <text x={width - 40} y={bottom}>
        {Math.round(layout.minPressure)}
      </text>
      <text x={width - 40} y={pressure.top - 10}>
        hPa
      </text>
    </>
  );
}

function Cursor({ hour, layout }: { hour: WeatherHour; layout: MeteogramLayout }) {
  const { x, wind, pressure, windY, pressureY } = layout;
  const ys = [scaled(speedOf(hour), windY), scaled(gustOf(hour), windY), scaled(pressureOf(hour), pressureY)];
  return (
    <g className={styles.cursor}>
      <path d={`M${x(hour)} ${wind.top}V${pressure.top + pressure.height}`} />
      {ys.map((y, i) => y !== null && <circle key={i} cx={x(hour)} cy={y} r={3.5} />)}
    </g>
  );
}

function Readout({ hour }: { hour: WeatherHour }) {
  const t = useText();
  const time = dayAndClockText(hour.timeMs, useContentLanguage());
  const { wind, pressure, rain } = hour;
  const knots = (value: number | null | undefined) => (value == null ? null : `${Math.round(value)} kn`);
  const direction = wind && Math.round(wind.value.direction) % 360;
  const values: [keyof typeof styles | '', string, string | null][] = [
    ['wind', t(meteogram.wind), knots(wind?.value.speed)],
    ['gust', t(meteogram.gust), knots(wind?.value.gust)],
    ['', t(meteogram.dir), direction === null ? null : `${direction}° ${formatLetters(compass8(direction))}`],
    ['pressure', t(meteogram.pressure), pressure && `${Math.round(pressure.value)} hPa`],
    ['precip', t(meteogram.precip), rain && `${formatNumber(rain.value, 1)} mm`],
  ];
  return (
    <>
      <b>{time}</b>
      {values.map(([series, label, value]) => (
        <span key={label} className={styles[series]}>
          {label} <b>{value ?? UNKNOWN}</b>
        </span>
      ))}
    </>
  );
}
