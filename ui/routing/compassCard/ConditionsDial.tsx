import { Fragment, useId } from 'react';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { onCircle } from '../../onboard/instruments/dial';
import type { SailRecommendation } from '../sailPlan/sailPlan';
import { sailPlan } from '../texts';
import styles from './compassCard.module.css';

const CENTRE = { x: 130, y: 130 };
const RING_RADIUS = 96;
const SECTORS_INNER_RADIUS = 98;
const SECTORS_OUTER_RADIUS = 106;
const LETTERS_RADIUS = 118;
/** Room for the name of a point of sail. */
const NAME_DEG = 60;

/** The wind angles of each point of sail, with its colour. */
const POINT_OF_SAIL_SECTORS = [
  { from: 0, to: 45, colour: '#eab308', name: sailPlan.close_hauled },
  { from: 45, to: 75, colour: '#84cc16', name: sailPlan.close_reach },
  { from: 75, to: 120, colour: '#34d399', name: sailPlan.beam_reach },
  { from: 120, to: 150, colour: '#22d3ee', name: sailPlan.broad_reach },
  { from: 150, to: 180, colour: '#3b82f6', name: sailPlan.running },
];

interface ConditionsDialProps {
  label: string;
  headingDeg: number;
  /** Null draws no arrow, here and in the next two fields. */
  windFromDeg: number | null;
  /** Wind angle, positive from starboard. */
  twa: number | null;
  wavesFromDeg: number | null;
  currentTowardsDeg: number | null;
  sail: SailRecommendation | null;
}

/** Draws the boat from above, north up, with arrows for wind, waves and current. */
export function ConditionsDial(props: ConditionsDialProps) {
  const { label, headingDeg, windFromDeg, twa, wavesFromDeg, currentTowardsDeg, sail } = props;
  const language = useContentLanguage();
  return (
    <svg className={styles.dial} viewBox="0 0 260 260" role="img" aria-label={label}>
      <circle className={styles.ring} cx={CENTRE.x} cy={CENTRE.y} r={RING_RADIUS} />
      {windFromDeg !== null && twa !== null && <PointOfSailSectors twd={windFromDeg} twa={twa} />}
      {['N', 'E', 'S', 'W'].map((letter, i) => {
        const { x, y } = onCircle(CENTRE, LETTERS_RADIUS, 90 * i);
        return (
          <text key={letter} className={styles.letter} x={x} y={y + 4}>
            {formatLetters(letter, language)}
          </text>
        );
      })}
      {currentTowardsDeg !== null && <CurrentArrows towardsDeg={currentTowardsDeg} />}
      <BoatGlyph headingDeg={headingDeg} twa={twa} sail={sail} />
      {wavesFromDeg !== null && <Arrow fromDeg={wavesFromDeg} className={styles.waves} isWavy />}
      {windFromDeg !== null && <Arrow fromDeg={windFromDeg} className={styles.wind} />}
    </svg>
  );
}

/** SVG path of a piece of the ring between two directions. */
function sectorRingPath(fromDeg: number, toDeg: number): string {
  const [outer, inner] = [SECTORS_OUTER_RADIUS, SECTORS_INNER_RADIUS];
  const outerStart = onCircle(CENTRE, outer, fromDeg);
  const outerEnd = onCircle(CENTRE, outer, toDeg);
  const innerEnd = onCircle(CENTRE, inner, toDeg);
  const innerStart = onCircle(CENTRE, inner, fromDeg);
  return [
    `M${outerStart.x} ${outerStart.y}A${outer} ${outer} 0 0 1 ${outerEnd.x} ${outerEnd.y}`,
    `L${innerEnd.x} ${innerEnd.y}A${inner} ${inner} 0 0 0 ${innerStart.x} ${innerStart.y}Z`,
  ].join('');
}

/**
 * SVG path inside the ring for a name in the middle of a sector. The longest names need more room than their sectors have. In the lower
 * half of the dial it runs the other way, so that no name is upside down.
 */
function namePath(middleDeg: number): string {
  const isLower = Math.cos((middleDeg * Math.PI) / 180) < 0;
  const radius = isLower ? RING_RADIUS - 4 : RING_RADIUS - 10;
  const start = onCircle(CENTRE, radius, middleDeg - NAME_DEG / 2);
  const end = onCircle(CENTRE, radius, middleDeg + NAME_DEG / 2);
  return isLower
    ? `M${end.x} ${end.y}A${radius} ${radius} 0 0 0 ${start.x} ${start.y}`
    : `M${start.x} ${start.y}A${radius} ${radius} 0 0 1 ${end.x} ${end.y}`;
}

/** The points of sail as sectors round the ring, measured from the wind. The bow points into the highlighted one. */
function PointOfSailSectors({ twd, twa }: { twd: number; twa: number }) {
  const t = useText();
  const angle = Math.min(179.9, Math.abs(twa));
  // With the wind from starboard the bow is on the left of the wind's direction.
  const bowSide = twa >= 0 ? -1 : 1;
  return POINT_OF_SAIL_SECTORS.flatMap(({ from, to, colour, name }) =>
    [-1, 1].map((side) => {
      const isActive = angle >= from && angle < to && side === bowSide;
      const [start, end] = side < 0 ? [twd - to, twd - from] : [twd + from, twd + to];
      // Dead before the wind the sectors of both sides meet, and share a name.
      const isShared = to === 180;
      return (
        <Fragment key={`${from} ${side}`}>
          <path
            className="scaled"
            style={{ ['--scale' as string]: colour }}
            fill="currentColor"
            opacity={isActive ? 1 : 0.3}
            d={sectorRingPath(start, end)}
          />
          {(!isShared || side === bowSide) && (
            <SectorName middleDeg={isShared ? twd + 180 : (start + end) / 2} isActive={isActive}>
              {t(name)}
            </SectorName>
          )}
        </Fragment>
      );
    }),
  );
}

interface SectorNameProps {
  middleDeg: number;
  isActive: boolean;
  children: string;
}

function SectorName({ middleDeg, isActive, children }: SectorNameProps) {
  const id = useId();
  return (
    <>
      <path id={id} fill="none" d={namePath(middleDeg)} />
      <text className={styles.sectorName} data-active={isActive || undefined}>
        <textPath href={`#${id}`} startOffset="50%">
          {children}
        </textPath>
      </text>
    </>
  );
}

/** An arrow from the ring towards the boat. */
function Arrow({ fromDeg, className, isWavy }: { fromDeg: number; className?: string; isWavy?: boolean }) {
  const shaft = isWavy ? 'M0-90q5 4 0 8t0 8t0 8t0 8V-52' : 'M0-92V-52';
  return (
    <g className={className} transform={`translate(${CENTRE.x} ${CENTRE.y}) rotate(${Math.round(fromDeg)})`}>
      <path d={shaft} />
      <path d="M-6-60L0-50L6-60" />
    </g>
  );
}

/** Positions of the four current arrows. */
const CURRENT_ARROWS = [-44, 44].flatMap((x) => [-34, 34].map((y) => ({ x, y })));

const CurrentArrows = ({ towardsDeg }: { towardsDeg: number }) => (
  <g
    className={styles.current}
    transform={`translate(${CENTRE.x} ${CENTRE.y}) rotate(${Math.round(towardsDeg)})`}
  >
    {CURRENT_ARROWS.map(({ x, y }) => (
      <path key={`${x} ${y}`} d={`M${x} ${y + 12}v-24m-4 6l4-6l4 6`} />
    ))}
  </g>
);

/** Drawn size of each headsail, and its angle to the boat as a multiple of the boom's. */
const HEADSAILS: Record<SailRecommendation['headsail'], [size: number, angleFactor: number]> = {
  spinnaker: [28, 1.4],
  gennaker: [24, 1.3],
  genoa: [22, 1],
  solent: [18, 1],
  trinquette: [14, 1],
  staysail: [12, 1],
  storm_jib: [10, 1],
};

interface BoatGlyphProps {
  headingDeg: number;
  /** Positive if the wind comes from starboard. */
  twa: number | null;
  sail: SailRecommendation | null;
}

function BoatGlyph({ headingDeg, twa, sail }: BoatGlyphProps) {
  return (
    <g transform={`translate(${CENTRE.x} ${CENTRE.y}) rotate(${Math.round(headingDeg)})`}>
      <path className={styles.hull} d="M0-36C10-22 15-8 15 4L14 24H-14L-15 4C-15-8-10-22 0-36Z" />
      {sail?.pointOfSail === 'motoring' && (
        <text className={styles.motor} y="4" transform={`rotate(${-Math.round(headingDeg)})`}>
          M
        </text>
      )}
      {sail && twa !== null && sail.pointOfSail !== 'motoring' && <Sails twa={twa} sail={sail} />}
    </g>
  );
}

/** Draws mainsail and headsail on the leeward side. */
function Sails({ twa, sail: { headsail, reef, color } }: { twa: number; sail: SailRecommendation }) {
  const boom = (Math.min(90, Math.max(30, Math.abs(twa))) * (twa >= 0 ? -1 : 1) * Math.PI) / 180;
  const mainsailScale = 1 - 0.15 * reef;
  const [size, angleFactor] = HEADSAILS[headsail];
  const point = (x: number, y: number) => `${x.toFixed(1)},${y.toFixed(1)}`;
  const main = [
    point(0, -4 - 24 * mainsailScale),
    point(0, -4),
    point(18 * mainsailScale * Math.sin(boom), -4 + 18 * mainsailScale * Math.cos(boom)),
  ];
  const jib = [
    point(0, -30),
    point(0, -8),
    point(size * Math.sin(boom * angleFactor), -30 + 0.3 * size * Math.cos(boom * angleFactor) + 12),
  ];
  return (
    <g className="scaled" style={{ ['--scale' as string]: color }} fill="currentColor">
      <polygon points={jib.join(' ')} opacity={0.6} />
      <polygon points={main.join(' ')} opacity={0.9} />
    </g>
  );
}
