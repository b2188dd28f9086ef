import { angleBetween, RAD } from '../../../common/angles';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { protectionScoreColor } from './protection';
import styles from './protection.module.css';
import { SHELTER_SECTOR_WIDTH_DEG, type ShelterSector } from './sectors';

const CENTRE = 90;
const OUTER = 72;
const INNER = 28;
const LETTERS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'];
/** From here on the place is well enough sheltered. */
const GOOD_ENOUGH = 60;
/** Closer together, one arrow would hide the other. */
const APART_DEG = 15;

const at = (bearing: number, radius: number) =>
  `${(CENTRE + radius * Math.sin(bearing * RAD)).toFixed(1)} ${(CENTRE - radius * Math.cos(bearing * RAD)).toFixed(1)}`;

function wedge(bearing: number): string {
  const [from, to] = [bearing - SHELTER_SECTOR_WIDTH_DEG / 2, bearing + SHELTER_SECTOR_WIDTH_DEG / 2];
  return `M${at(from, INNER)}L${at(from, OUTER)}A${OUTER} ${OUTER} 0 0 1 ${at(to, OUTER)}L${at(to, INNER)}A${INNER} ${INNER} 0 0 0 ${at(from, INNER)}Z`;
}

/** From the rim inwards, from where it comes. */
const arrow = (from: number) =>
  `M${at(from, 68)}L${at(from, 32)}M${at(from - 6, 44)}L${at(from, 32)}L${at(from + 6, 44)}`;

interface ShelterCompassProps {
  sectors: readonly ShelterSector[];
  /** Degrees; null where unknown. */
  windDirection: number | null;
  swellDirection: number | null;
  /** Null where the wind is unknown. */
  score: number | null;
  /** A sea comes in that spoils the place, whatever the score. */
  isRolling: boolean;
  /** What it shows, in words. */
  label: string;
}

/** The sheltered and the open sides of a place, and from where wind and sea come. */
export function ShelterCompass({
  sectors,
  windDirection,
  swellDirection,
  score,
  isRolling,
  label,
}: ShelterCompassProps) {
  const language = useContentLanguage();
  const apart =
    windDirection === null || swellDirection === null ? 180 : angleBetween(windDirection, swellDirection);
  return (
    <svg className={styles.compass} viewBox="-4 -4 188 188" role="img" aria-label={label}>
      {sectors.map((sector) => (
        <path
          key={sector.bearing}
          className={styles[sector.protected ? 'protected' : 'exposed']}
          d={wedge(sector.bearing)}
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
        const [x, y] = at(i * 45, OUTER + 12).split(' ');
        return (
          <text key={letters} x={x} y={y} data-main={letters.length === 1 || undefined}>
            {formatLetters(letters, language)}
          </text>
        );
      })}
      {swellDirection !== null && apart > APART_DEG && (
        <path className={styles.swellArrow} d={arrow(swellDirection)} />
      )}
      {windDirection !== null && <path className={styles.windArrow} d={arrow(windDirection)} />}
      <g className="scaled" style={{ ['--scale' as string]: protectionScoreColor(score ?? 0) }}>
        <circle className={styles.centre} cx={CENTRE} cy={CENTRE} r={25} />
        {score !== null && score >= GOOD_ENOUGH && !isRolling ? (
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
