/*
 * Draws a card with a small gauge for each tank, or nothing while no tank is known.
 * TanksInstrument finds the age of each level by the tank's id, and Tank shows the level as a
 * percentage, a volume and a drawing. The level is a fraction of the capacity, which is in cubic
 * metres. An unknown level gives an empty drawing and a placeholder, and an old one fades beside
 * its age.
 */
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Tooltip } from '../../core/kit/Tooltip';
import type { TankReading } from '../signalk/instrumentSnapshot';
import { cubicMetresToLitres } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import styles from './instruments.module.css';
import { instruments, tankTypes } from './instrumentTexts';
import { Instrument } from './Reading';
import { OTHER_TANK_COLOURS, TANK_COLOURS } from './scales';

/** The levels of the tanks. */
export function TanksInstrument() {
  const t = useText();
  const tanks = useReadings((data) => data.tanks);
  const ages = useAges();
  if (tanks.length === 0) return null;
  return (
    <Instrument title={t(instruments.tanks)}>
      <div className={styles.tanks}>
        {tanks.map((tank) => (
          <Tank key={tank.id} tank={tank} age={ages[`tanks.${tank.id}.currentLevel`]} />
        ))}
      </div>
    </Instrument>
  );
}

function Tank({ tank: { type, currentLevel: level, capacity }, age }: { tank: TankReading; age?: string }) {
  const t = useText();
  // A type without a translation is shown as the server sent it. The cast is needed because the
  // check with "in" does not narrow a string to a key.
  const label = type in tankTypes ? t(tankTypes[type as keyof typeof tankTypes]) : type;
  return (
    <Tooltip content={t(instruments.tankLevelTooltip)} position="top">
      <div className={styles.tank}>
        <TankGauge level={level} type={type} />
        <strong className={age && styles.faded}>
          {level === null ? UNKNOWN : formatWithUnit(100 * level, '%', 0)}
        </strong>
        {level !== null && capacity !== null && (
          <span className={styles.soft}>{formatWithUnit(cubicMetresToLitres(capacity * level), 'L', 0)}</span>
        )}
        <span>{label}</span>
        {age && <span className={styles.old}>{age}</span>}
      </div>
    </Tooltip>
  );
}

/**
 * Spread onto the svg as its width and height. There is no view box, so the shapes inside use the
 * same pixels.
 */
const SIZE = { width: 32, height: 48 };

function TankGauge({ level, type }: { level: number | null; type: string }) {
  // A type without colours of its own gets the shared pair.
  const [top, bottom] = TANK_COLOURS[type] ?? OTHER_TANK_COLOURS;
  // Clamped so that the fill stays inside the tank: a level of 1.1 draws a full tank, although the
  // text says 110 %.
  const filledHeight = SIZE.height * Math.max(0, Math.min(1, level ?? 0));
  // SVG counts y downwards, so the liquid begins at the empty part's height. A level of 0.25 fills
  // 12 of 48 pixels, and its surface lies at 36. The surface line is left out near 0 and 1, where
  // it would merge with the wall.
  const surface = SIZE.height - filledHeight;
  return (
    <svg {...SIZE} className={level !== null && level < 0.2 ? styles.lowTank : undefined} aria-hidden="true">
      <linearGradient id={`tank-${type}`} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stopColor={top} />
        <stop offset="1" stopColor={bottom} />
      </linearGradient>
      <rect y={surface} width={SIZE.width} height={filledHeight} fill={`url(#tank-${type})`} />
      {level !== null && level > 0.02 && level < 0.98 && (
        <line className={styles.surface} x2={SIZE.width} y1={surface} y2={surface} />
      )}
      {[0.25, 0.5, 0.75].map((mark) => (
        <line key={mark} className={styles.tick} x2="6" y1={SIZE.height * mark} y2={SIZE.height * mark} />
      ))}
      <rect className={styles.tankWall} x="0.5" y="0.5" width={SIZE.width - 1} height={SIZE.height - 1} />
    </svg>
  );
}
