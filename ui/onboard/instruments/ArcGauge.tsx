import { memo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { UNKNOWN } from '../../core/kit/Figures';
import { arcPath, onCircle, scaleAngle } from './dial';
import styles from './instruments.module.css';

/** A coloured range of the scale. */
export interface GaugeBand {
  from: number;
  to: number;
  colour: string;
}

interface ArcGaugeProps {
  value: number | null;
  min?: number;
  max: number;
  /** Number of divisions of the scale. Every second one is labelled. */
  parts?: number;
  /** A short text in the middle of the dial. */
  label?: string;
  unit: string;
  decimals?: number;
  colour: string;
  bands?: readonly GaugeBand[];
  /** A value to mark on the scale. */
  mark?: number;
  /** Age of an old value, shown in place of the unit. */
  age?: string;
}

const SIZE = 100;
const HEIGHT = 104;
const CENTRE = { x: SIZE / 2, y: SIZE / 2 };
const RADIUS = 44;

/** A round gauge with a needle and the value as a number. */
export function ArcGauge(props: ArcGaugeProps) {
  const { value, min = 0, max, parts = 10, bands, mark, colour, decimals = 1 } = props;
  const age = value === null ? undefined : props.age;
  const fraction = value === null ? null : Math.max(0, Math.min(1, (value - min) / (max - min)));
  const needleAngle = Math.round(scaleAngle(fraction ?? 0)); // whole degrees: smaller changes can't be seen
  const needleTip = onCircle(CENTRE, RADIUS + 6, needleAngle);
  const needleRoot = onCircle(CENTRE, RADIUS - 6, needleAngle);
  // Not the dial's scale: in theme.css `--scale` is a colour, and the class `scaled` makes it legible on the background.
  const valueProps = {
    className: `scaled ${age ? styles.faded : ''}`,
    style: { ['--scale' as string]: colour },
  };
  return (
    <div className={styles.gauge} style={{ width: SIZE, height: HEIGHT }}>
      <svg width={SIZE} height={HEIGHT} aria-hidden="true">
        <Scale min={min} max={max} parts={parts} bands={bands} mark={mark} />
        {fraction !== null && (
          <g {...valueProps}>
            {!bands && fraction > 0.01 && (
              <path className={styles.filled} d={arcPath(CENTRE, RADIUS, scaleAngle(0), needleAngle)} />
            )}
            <line
              className={styles.needle}
              x1={needleRoot.x}
              y1={needleRoot.y}
              x2={needleTip.x}
              y2={needleTip.y}
            />
          </g>
        )}
      </svg>
      <div className={styles.gaugeName}>{props.label}</div>
      <div className={styles.gaugeValue}>
        {value === null ? (
          <span className={styles.soft}>{UNKNOWN}</span>
        ) : (
          <span {...valueProps}>{formatNumber(value, decimals)}</span>
        )}
        {age ? <small className={`${styles.old} ${styles.age}`}>{age}</small> : <small> {props.unit}</small>}
      </div>
    </div>
  );
}

type ScaleProps = Required<Pick<ArcGaugeProps, 'min' | 'max' | 'parts'>> &
  Pick<ArcGaugeProps, 'bands' | 'mark'>;

/** The scale with its ticks, bands and mark. Memoised, so that a changed value redraws only the needle and the number. */
const Scale = memo(({ min, max, parts, bands = [], mark }: ScaleProps) => {
  const angle = (value: number) => scaleAngle((value - min) / (max - min));
  const ticks = Array.from({ length: parts + 1 }, (_, i) => min + (i / parts) * (max - min));
  return (
    <>
      <path className={styles.track} d={arcPath(CENTRE, RADIUS, scaleAngle(0), scaleAngle(1))} />
      {bands.map(({ from, to, colour }) => (
        <path
          key={from}
          className={styles.band}
          style={{ color: colour }}
          d={arcPath(CENTRE, RADIUS, angle(from), angle(to))}
        />
      ))}
      {ticks.map((value, i) => {
        const outer = onCircle(CENTRE, RADIUS - 5, angle(value));
        const inner = onCircle(CENTRE, i % 2 ? RADIUS - 7 : RADIUS - 9, angle(value));
        return (
          <line key={value} className={styles.tick} x1={outer.x} y1={outer.y} x2={inner.x} y2={inner.y} />
        );
      })}
      {ticks.map((value, i) => {
        if (i % 2) return null;
        const text = String(Math.round(value));
        const { x, y } = labelCentre(text, angle(value));
        return (
          <text key={value} className={styles.tickLabel} x={x} y={y}>
            {text}
          </text>
        );
      })}
      {mark !== undefined && <Mark angle={angle(mark)} />}
    </>
  );
});

/** The centre of a label, so that it fits just inside the ticks whatever its length. */
function labelCentre(text: string, angle: number) {
  const halfWidth = 3.3 * text.length;
  const halfHeight = 5;
  const { x, y } = onCircle({ x: 0, y: 0 }, 1, angle);
  return onCircle(CENTRE, RADIUS - 11 - Math.abs(x) * halfWidth - Math.abs(y) * halfHeight, angle);
}

/** A triangle across the scale that points at a value. */
function Mark({ angle }: { angle: number }) {
  const points = [
    onCircle(CENTRE, RADIUS - 4, angle),
    onCircle(CENTRE, RADIUS + 6, angle - 6),
    onCircle(CENTRE, RADIUS + 6, angle + 6),
  ];
  return <polygon className={styles.mark} points={points.map(({ x, y }) => `${x},${y}`).join(' ')} />;
}
