import type { ReactNode } from 'react';
import type { Quadrant, SeamarkSign } from './seamark';

/** Body colours by the colour codes of S-57, the data format of electronic charts. */
const COLOURS: Readonly<Record<string, string>> = {
  1: '#ffffff',
  2: '#1c2430',
  3: '#e3202b',
  4: '#0a9a45',
  5: '#1f6fe0',
  6: '#ffd91f',
  7: '#8d98a5',
  8: '#8a5a33',
  9: '#ffb020',
  10: '#8a4fd3',
  11: '#ff7a1a',
  12: '#d033c8',
  13: '#ff8fb3',
};
/** Grey, for a mark whose colour the chart doesn't give. */
const UNKNOWN_COLOUR = '#aab4c0';
const INK = '#10161f';
const PAPER = '#ffffff';
/** Light colours as on paper charts: white lights are yellow, those of several or unknown colours magenta. */
const LIGHTS: Readonly<Record<string, string>> = { ...COLOURS, 1: '#ffe45c' };
const OTHER_LIGHT = '#d033c8';

/** Returns the colour for a code of S-57. */
export const colourOfCode = (code: string | undefined) => COLOURS[code ?? ''] ?? UNKNOWN_COLOUR;

/** Coordinates of a mark's foot. It is at the centre of the icon, because it marks the position, as on a paper chart. */
const X = 32;
const FOOT = 32;

/** A cone of a cardinal topmark. Large, because it shows on which side to pass. */
const cone = (top: number, isUp: boolean) =>
  isUp ? `M${X} ${top}l10 8.5h-20z` : `M${X} ${top + 8.5}l10-8.5h-20z`;
/** Whether the upper and the lower cone of each cardinal topmark point up. */
const CONES: Readonly<Record<Quadrant, [upper: boolean, lower: boolean]>> = {
  N: [true, true],
  E: [true, false],
  S: [false, false],
  W: [false, true],
};

function topmark({ type, quadrant }: SeamarkSign): ReactNode {
  if (quadrant) {
    const [upper, lower] = CONES[quadrant];
    return <path d={cone(3, upper) + cone(12.5, lower)} fill={INK} />;
  }
  if (type.endsWith('isolated')) {
    return (
      <g fill={INK}>
        <circle cx={X} cy="7" r="4.5" />
        <circle cx={X} cy="16.5" r="4.5" />
      </g>
    );
  }
  return null;
}

const CAN = <path d="M22 10h20v18h-20z" />;
const CONE = <path d="M32 6 44 28H20z" />;
const PILLAR = <path d="M28 9h8l5 19h-18z" />;
/** The short body of a buoy with a topmark. */
const FOOT_OF_PILLAR = <path d="M27 21.5h10l3 7h-16z" />;
const BALL = <circle cx={X} cy="18" r="10" />;
const BOARD = <path d="M23 8h18v11h-18z" />;
const LATERAL_BUOYS = { port: CAN, starboard: CONE };
const DAYMARKS = { port: <path d="M23 5h18v15h-18z" />, starboard: <path d="M32 3 43 21H21z" /> };
const POST = <path d="M28 21.5h8v9.5h-8z" />;

function body({ type, hand, quadrant }: SeamarkSign): ReactNode {
  if (type === 'buoy_lateral') return hand ? LATERAL_BUOYS[hand] : PILLAR;
  if (type === 'beacon_lateral') return hand ? DAYMARKS[hand] : BOARD;
  if (type === 'buoy_safewater' || type === 'beacon_safewater') return BALL;
  const hasTopmark = quadrant !== undefined || type.endsWith('isolated');
  if (!hasTopmark) return type.startsWith('buoy') ? PILLAR : BOARD;
  return type.startsWith('buoy') ? FOOT_OF_PILLAR : POST;
}

/** The fill of the body: a gradient that consists of equal stripes with hard edges. */
function Stripes({ colours, isUpright }: Pick<SeamarkSign, 'colours' | 'isUpright'>) {
  const fills = colours.length > 0 ? colours.map(colourOfCode) : [UNKNOWN_COLOUR];
  return (
    <linearGradient id="stripes" x2={isUpright ? 1 : 0} y2={isUpright ? 0 : 1}>
      {fills.flatMap((fill, i) =>
        [i, i + 1].map((edge) => <stop key={`${i} ${edge}`} offset={edge / fills.length} stopColor={fill} />),
      )}
    </linearGradient>
  );
}

/** The drop shape that marks a light on paper charts. */
const FLARE = 'M33 33C38 34 48 39 50 45 51 50 45 51 41 47 37 43 34 38 33 33z';

function shapesOf(sign: SeamarkSign): ReactNode {
  const { type, light } = sign;
  const flare = light && <path d={FLARE} fill={LIGHTS[light] ?? OTHER_LIGHT} />;
  if (type === 'light') {
    return (
      <>
        {flare}
        <path d="M32 23l2.3 6 6.4.3-5 4 1.7 6.2-5.4-3.5-5.4 3.5 1.7-6.2-5-4 6.4-.3z" fill={PAPER} />
      </>
    );
  }
  if (type === 'landmark') {
    return (
      <>
        {flare}
        <path d="M25 32 29 13h-2V9h10v4h-2l4 19z" fill="url(#stripes)" />
        <circle cx={X} cy={FOOT} r="1.6" fill={INK} />
      </>
    );
  }
  const isBuoy = type.startsWith('buoy');
  return (
    <>
      {flare}
      {!isBuoy && <path d={`M${X - 1} 18h2v14h-2z`} fill={INK} />}
      <g fill="url(#stripes)">{body(sign)}</g>
      {topmark(sign)}
      {isBuoy ? (
        <circle cx={X} cy={FOOT - 1} r="3.5" fill={PAPER} />
      ) : (
        <path d={`M${X - 7} ${FOOT - 1}h14v2h-14z`} fill={INK} />
      )}
    </>
  );
}

/** The icon of a buoy, beacon, light or landmark, with a pale outline so that it stands out on any chart. */
export function SeamarkPicture({ sign }: { sign: SeamarkSign }) {
  const shapes = shapesOf(sign);
  return (
    <svg viewBox="0 0 64 64" width="64" height="64" strokeLinejoin="round" aria-hidden="true">
      <Stripes colours={sign.colours} isUpright={sign.isUpright} />
      <g stroke={PAPER} strokeWidth="5" opacity="0.85">
        {shapes}
      </g>
      <g stroke={INK} strokeWidth="1.5">
        {shapes}
      </g>
    </svg>
  );
}
