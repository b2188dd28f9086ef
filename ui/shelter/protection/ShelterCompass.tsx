import { angleBetween, RAD } from '../../../common/angles';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { protectionScoreColor } from './protection';
import styles from './protection.module.css';
import { SHELTER_SECTOR_WIDTH_DEG, type ShelterSector } from './sectors';

/** In the drawing's units: its centre, and the radii of the ring of sectors. */
const CENTRE = 90;
const OUTER = 72;
const INNER = 28;
const LETTERS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'];
/** Minimum score for a check mark in the centre. */
const GOOD_SCORE = 60;
/** If wind and swell come from directions closer than this, only the wind's arrow is drawn. */
const MIN_ANGLE_DEG = 15;

/** The coordinates of a point at a bearing and radius from the centre, for a path. */
const pointAt = (bearing: number, radius: number) =>
  `${(CENTRE + radius * Math.sin(bearing * RAD)).toFixed(1)} ${(CENTRE - radius * Math.cos(bearing * RAD)).toFixed(1)}`;

/** The outline of a sector. */
function sectorPath(bearing: number): string {
  const from = bearing - SHELTER_SECTOR_WIDTH_DEG / 2;
  const to = bearing + SHELTER_SECTOR_WIDTH_DEG / 2;
  const outerArc = `A${OUTER} ${OUTER} 0 0 1 ${pointAt(to, OUTER)}`;
  const innerArc = `A${INNER} ${INNER} 0 0 0 ${pointAt(from, INNER)}`;
  return `M${pointAt(from, INNER)}L${pointAt(from, OUTER)}${outerArc}L${pointAt(to, INNER)}${innerArc}Z`;
}

/** An arrow from the rim towards the centre, from the direction that wind or swell come from. */
const arrowPath = (from: number) =>
  `M${pointAt(from, 68)}L${pointAt(from, 32)}M${pointAt(from - 6, 44)}L${pointAt(from, 32)}L${pointAt(from + 6, 44)}`;

interface ShelterCompassProps {
  sectors: readonly ShelterSector[];
  /** Degrees; null where unknown. */
  windDirection: number | null;
  swellDirection: number | null;
  /** Null where the wind is unknown. */
  score: number | null;
  /** Waves run into the anchorage, which makes it untenable whatever the score. */
  isRolling: boolean;
  /** For screen readers. */
  label: string;
}

/** A compass rose with the sheltered and the exposed sectors of a place, and arrows for wind and swell. */
export function ShelterCompass({
  sectors,
  windDirection,
  swellDirection,
  score,
  isRolling,
  label,
}: ShelterCompassProps) {
  const language = useContentLanguage();
  const angleDeg =
    windDirection === null || swellDirection === null ? 180 : angleBetween(windDirection, swellDirection);
  return (
    <svg className={styles.compass} viewBox="-4 -4 188 188" role="img" aria-label={label}>
      {sectors.map((sector) => (
        <path
          key={sector.bearing}
          className={styles[sector.protected ? 'protected' : 'exposed']}
          d={sectorPath(sector.bearing)}
        />
      ))}
      {[OUTER, 50, INNER].map((radius) => (
        <circle
          key={radius}
          className={styles.guide}
          cx={CENTRE}
          cy={CENTRE}
          r={radius}
          data-middle={radius === 50 || undefined}
        />
      ))}
      {LETTERS.map((letters, i) => {
        const [x, y] = pointAt(i * 45, OUTER + 12).split(' ');
        return (
          <text key={letters} x={x} y={y} data-main={letters.length === 1 || undefined}>
            {formatLetters(letters, language)}
          </text>
        );
      })}
      {swellDirection !== null && angleDeg > MIN_ANGLE_DEG && (
        <path className={styles.swellArrow} d={arrowPath(swellDirection)} />
      )}
      {windDirection !== null && <path className={styles.windArrow} d={arrowPath(windDirection)} />}
      <g className="scaled" style={{ ['--scale' as string]: protectionScoreColor(score ?? 0) }}>
        <circle className={styles.centre} cx={CENTRE} cy={CENTRE} r={25} />
        {score !== null && score >= GOOD_SCORE && !isRolling ? (
          <path className={styles.check} d={`M${CENTRE - 9} ${CENTRE}l6 7l12 -13`} />
        ) : (
          <text className={styles.alert} x={CENTRE} y={CENTRE}>
            {score === null ? '?' : '!'}
          </text>
        )}
      </g>
    </svg>
  );
}
