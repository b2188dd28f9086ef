import { RAD } from '../../../common/angles';
import { formatLetters } from '../../core/i18n/format';
import styles from '../lookout.module.css';
import { type SeenShip, shipColour, useShipDetections } from './useShipDetections';

const DETECTION_RADAR_RANGE_NM = 5;
const RINGS_NM = [1, 3, 5];
/** In units of the drawing, which is 200 wide. */
const CENTRE = 100;
const RADIUS = 92;
const LETTERS = [
  ['N', 0],
  ['E', 90],
  ['S', 180],
  ['W', 270],
] as const;
const LETTERS_NM = 4.5;

interface Point {
  x: number;
  y: number;
}

function pointAt(bearing: number, distanceNm: number): Point {
  const angle = bearing * RAD;
  const radius = (RADIUS * Math.min(distanceNm, DETECTION_RADAR_RANGE_NM)) / DETECTION_RADAR_RANGE_NM;
  return { x: CENTRE + radius * Math.sin(angle), y: CENTRE - radius * Math.cos(angle) };
}

interface DetectionRadarProps {
  selected: string | null;
  onSelect: (id: string) => void;
}

/**
 * A small radar plot of the ships that the camera sees, north up. The camera can't measure distances, so each ship is drawn as
 * a ray. A ship with AIS also has a dot at its position.
 */
export function DetectionRadarCanvas({ selected, onSelect }: DetectionRadarProps) {
  const sight = useShipDetections((s) => s.sight);
  const ships = sight?.ships.filter(({ bearing }) => bearing !== null) ?? [];
  if (ships.length === 0) return null;
  // Range rings are of use only for ships whose distance is known by AIS.
  const rings = ships.some(({ ais }) => ais) ? RINGS_NM : [];
  return (
    <svg viewBox="0 0 200 200" className={styles.radar} aria-hidden>
      <circle cx={CENTRE} cy={CENTRE} r={RADIUS} fill="var(--raised)" stroke="var(--line)" />
      <g fill="none" stroke="var(--edge)" strokeWidth={0.5}>
        {rings.map((nm) => (
          <circle key={nm} cx={CENTRE} cy={CENTRE} r={pointAt(90, nm).x - CENTRE} />
        ))}
        <path d={`M${CENTRE} ${CENTRE - RADIUS}v${2 * RADIUS}M${CENTRE - RADIUS} ${CENTRE}h${2 * RADIUS}`} />
      </g>
      <g fill="var(--soft)" fontSize={11} textAnchor="middle" dominantBaseline="central">
        {rings.map((nm) => (
          <text key={nm} {...pointAt(225, nm - 0.4)}>
            {nm === DETECTION_RADAR_RANGE_NM ? `${nm} NM` : nm}
          </text>
        ))}
        {LETTERS.map(([letter, bearing]) => (
          <text key={letter} {...pointAt(bearing, LETTERS_NM)}>
            {formatLetters(letter)}
          </text>
        ))}
      </g>
      {ships.map((ship) => (
        <RadarShip
          key={ship.id}
          ship={ship}
          isSelected={ship.id === selected}
          onSelect={() => onSelect(ship.id)}
        />
      ))}
      <path d="M100 93l5 12h-10z" fill="var(--text)" />
    </svg>
  );
}

function RadarShip({
  ship,
  isSelected,
  onSelect,
}: {
  ship: SeenShip;
  isSelected: boolean;
  onSelect: () => void;
}) {
  const { bearing, ais } = ship;
  const end = pointAt(bearing ?? 0, DETECTION_RADAR_RANGE_NM);
  const aisPoint = ais && pointAt(ais.bearing, ais.distanceNm);
  const ray = `M${CENTRE} ${CENTRE}L${end.x} ${end.y}`;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the list beside it has the same ships for the keyboard
    <g onClick={onSelect} stroke={shipColour(ship)} cursor="pointer">
      <path d={ray} strokeWidth={12} opacity={0} />
      <path d={ray} strokeWidth={isSelected ? 4 : 2} strokeDasharray="6 3" />
      {aisPoint && <circle cx={aisPoint.x} cy={aisPoint.y} r={isSelected ? 6 : 4} fill={shipColour(ship)} />}
    </g>
  );
}
