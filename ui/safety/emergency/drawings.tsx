/*
 * Draws the small pictures of the emergency help as SVG, chosen by id. A few line styles and small
 * components for suns, stars, boats and arrowheads are combined into a table of finished elements,
 * which Drawing looks up and puts into one common frame. The table is filled once, when the module
 * loads, and its elements are reused in later renders. It calls `ticks` and `stars` and refers to
 * the components while it is being built, so these constants have to stand above it. Nothing here
 * holds state or depends on the sun or the position.
 */
import type { ReactNode } from 'react';

// The drawings of the emergency help: 320 × 140, without words. Their colours are the theme's tokens.

const ink = { fill: 'none', stroke: 'var(--text)', strokeWidth: 2, strokeLinecap: 'round' } as const;
/**
 * The styles are spread into elements as attributes, and what stands after the spread wins:
 * `{...chosen} strokeWidth={1.5}` gives a thinner line in the same colour. An attribute placed
 * before the spread would be overridden if the style sets it too.
 */
const thin = { ...ink, stroke: 'var(--soft)', strokeWidth: 1 } as const;
/**
 * The round ends inherited from `ink` lengthen each dash by half the line width on both sides. Of
 * the gap of 4, about 4 − 1.5 = 2.5 stays visible, so a wider line needs longer gaps.
 */
const dashed = { ...ink, stroke: 'var(--soft)', strokeWidth: 1.5, strokeDasharray: '5 4' } as const;
/**
 * The accented line of a picture, a little wider than `ink` so that it stands out where the two
 * cross.
 */
const chosen = { ...ink, stroke: 'var(--chosen)', strokeWidth: 2.5 } as const;
/**
 * Not built on `ink`, so its lines end flat instead of round.
 */
const sea = { fill: 'none', stroke: 'var(--accent)', strokeWidth: 2 } as const;
/**
 * A fill without a stroke: shapes keep exactly the size of their path.
 */
const solid = { fill: 'var(--text)' } as const;

/**
 * The directions of the sun's rays in degrees: 0, 45, 90 and so on up to 315.
 */
const RAYS = Array.from({ length: 8 }, (_, i) => i * 45);

/**
 * The group is moved to the centre first, so each ray turns about the middle of the disc. A ray
 * starts 3 units outside the disc and is 4 long: with r = 7 it runs from 10 to 14 units from the
 * centre. Gap and length don't grow with r, so a sun needs about r + 7 units of room on all sides.
 */
const Sun = ({ x, y, r = 7 }: { x: number; y: number; r?: number }) => (
  <g transform={`translate(${x} ${y})`}>
    <circle r={r} fill="var(--chosen)" />
    {RAYS.map((turn) => (
      <path key={turn} d={`M0 ${-r - 3}v-4`} transform={`rotate(${turn})`} {...chosen} strokeWidth={1.5} />
    ))}
  </g>
);

const Star = ({ x, y, r = 2.5 }: { x: number; y: number; r?: number }) => (
  <circle cx={x} cy={y} r={r} {...solid} />
);

/**
 * The key is made from the coordinates, so one list mustn't contain the same place twice. If `r`
 * is left out, undefined is passed on and Star uses its own default of 2.5.
 */
const stars = (places: Places, r?: number) =>
  places.map(([x, y]) => <Star key={`${x} ${y}`} x={x} y={y} r={r} />);

/** A boat seen from the side, on the water at `y`. */
const Boat = ({ x, y, scale = 1 }: { x: number; y: number; scale?: number }) => (
  <g transform={`translate(${x} ${y}) scale(${scale})`}>
    <path d="M-14 -5h28l-5 8h-18z" {...solid} />
    <path d="M0 -6v-24l12 21zM-2 -6v-18l-9 15z" fill="var(--soft)" />
  </g>
);

/** A boat seen from above, with its bow to the top until it is turned. */
const Hull = ({ x, y, turn = 0 }: { x: number; y: number; turn?: number }) => (
  <path
    d="M0 -18C9 -6 9 6 6 16h-12C-9 6 -9 -6 0 -18z"
    transform={`translate(${x} ${y}) rotate(${turn})`}
    {...solid}
  />
);

/** An arrowhead that points to the right until it is turned. */
const Head = ({
  x,
  y,
  turn = 0,
  fill = 'var(--text)',
}: {
  /**
   * The place of the tip, not of the middle: the path starts at the origin and its base lies 10
   * units behind. A shaft should therefore end about 10 units before the tip. In compassCheck the
   * line ends at 222 and the head stands at 232.
   */
  x: number;
  y: number;
  /**
   * Degrees, clockwise, because y grows downwards in SVG: 90 points down, 180 to the left and −90
   * up. The turn is about the tip, which stays where it is.
   */
  turn?: number;
  /**
   * Has to be given where the shaft isn't drawn in the text colour, since the head doesn't take
   * over the colour of its line.
   */
  fill?: string;
}) => <path d="M0 0l-10 -5v10z" transform={`translate(${x} ${y}) rotate(${turn})`} fill={fill} />;

/** The ticks of a dial around the origin, between two radii. */
const ticks = (count: number, from: number, to: number) =>
  Array.from({ length: count }, (_, i) => (
    <path
      key={i}
      d={`M0 ${-from}V${-to}`}
      transform={`rotate(${(360 / count) * i})`}
      {...ink}
      strokeWidth={1.5}
    />
  ));

/**
 * Readonly down to the pairs, because the lists are shared constants; the labels x and y are there
 * for the reader and the editor.
 */
type Places = readonly (readonly [x: number, y: number])[];
/**
 * The path in findPolaris repeats these points in this order to join the stars, so a star that
 * moves has to be moved there too. The last two are the pointers: the dashed line starts at 158,
 * 113, passes through 160, 98 and goes on towards the Pole Star.
 */
const BIG_DIPPER: Places = [
  [87, 104],
  [105, 99],
  [117, 102],
  [132, 104],
  [136, 116],
  [158, 113],
  [160, 98],
];
/** The Southern Cross with its two pointers. */
const SOUTHERN_CROSS: Places = [
  [96, 14],
  [126, 29],
  [111, 9],
  [102, 32],
  [89, 85],
  [89, 110],
];

/**
 * Later elements cover earlier ones, so the order within a picture matters: the hub of a dial
 * comes after its hands. Coordinates are those of the frame, except in groups with a transform,
 * which count from their own centre. Lines that belong together are matched by hand: in
 * courseErrors the arc has its centre at 56, 98, where both courses start, and begins at 56 + 70 =
 * 126. If one of them moves, the others must follow. `satisfies` at the end checks the values but
 * keeps the exact keys.
 */
const DRAWINGS = {
  sunPath: (
    <>
      <ellipse cx={160} cy={104} rx={130} ry={27} {...sea} />
      <path d="M68 123Q160 -96 252 123" {...chosen} />
      <path d="M30 104Q160 -14 290 104" {...ink} />
      <path d="M72 84Q160 38 248 84" {...dashed} />
      <Sun x={160} y={14} />
      <Sun x={160} y={45} r={5} />
      <Sun x={160} y={61} r={3} />
      <path d="M160 108V80" {...thin} />
      <Head x={160} y={78} turn={-90} fill="var(--soft)" />
      <Boat x={160} y={116} scale={0.7} />
    </>
  ),
  solarTime: (
    <>
      <Sun x={250} y={26} r={10} />
      <g transform="translate(140 78)">
        <circle r={52} {...ink} />
        {ticks(12, 46, 50)}
        <path d="M0 -40l-5 -9h10z" fill="var(--accent)" />
        <path d="M0 0L30 -14" {...chosen} strokeWidth={5} />
        <path d="M30 -14L92 -43" {...dashed} />
        <path d="M0 0L38 -60" {...sea} />
        <path d="M0 -26A26 26 0 0 1 24 -11" {...thin} />
        <Head x={41} y={-65} turn={-58} fill="var(--accent)" />
        <circle r={4} {...solid} />
      </g>
    </>
  ),
  shadowTip: (
    <>
      <path d="M20 118H300" {...thin} />
      <path d="M160 118V46" {...ink} strokeWidth={5} />
      <path d="M160 118L70 98M160 118L160 92M160 118L250 98" {...ink} stroke="var(--soft)" strokeWidth={4} />
      <path d="M70 98Q160 84 238 96" {...dashed} />
      <Head x={250} y={98} turn={12} fill="var(--chosen)" />
      <Sun x={286} y={40} r={6} />
      <Sun x={160} y={16} r={8} />
      <Sun x={34} y={40} r={6} />
    </>
  ),
  compassCheck: (
    <>
      <circle cx={50} cy={70} r={9} fill="var(--chosen)" />
      <circle cx={50} cy={70} r={14} {...thin} />
      <path d="M72 62H222" {...ink} />
      <Head x={232} y={62} />
      <Hull x={268} y={70} turn={90} />
      <path d="M232 80L84 98" {...dashed} />
      <Head x={74} y={99} turn={173} fill="var(--soft)" />
    </>
  ),
  compassCard: (
    <g transform="translate(160 72)">
      <circle r={60} {...ink} />
      {ticks(36, 52, 58)}
      <path d="M0 -48L8 0L0 48L-8 0z" {...thin} />
      <path d="M0 -48L8 0H-8z" {...solid} />
      <path d="M-48 0H48" {...thin} />
      <path d="M0 0L38 -30" {...ink} strokeWidth={5} stroke="var(--soft)" />
      <circle r={4} fill="var(--chosen)" />
      <path d="M0 0L-74 58" {...dashed} />
      <Sun x={-96} y={52} r={7} />
    </g>
  ),
  handAngles: (
    <>
      <rect x={46} y={42} width={11} height={72} rx={5.5} {...ink} />
      <path d="M46 30h11M46 26v8M57 26v8" {...chosen} strokeWidth={1.5} />
      <path
        d="M118 58a8 8 0 0 1 15 0a8 8 0 0 1 15 0a8 8 0 0 1 15 0a8 8 0 0 1 15 0v32q0 14 -14 14h-32q-14 0 -14 -14z"
        {...ink}
      />
      <path d="M118 30h60M118 26v8M178 26v8" {...chosen} strokeWidth={1.5} />
      <path
        d="M236 114q-4 -18 -26 -44M244 84L236 44M254 80L256 40M264 84L276 46M270 96L300 64"
        {...ink}
        strokeWidth={9}
      />
      <path d="M238 86h30v28h-30z" {...solid} />
      <path d="M206 26h98M206 22v8M304 22v8" {...chosen} strokeWidth={1.5} />
    </>
  ),
  findPolaris: (
    <>
      <path d="M87 104L105 99L117 102L132 104L136 116L158 113L160 98L132 104" {...thin} />
      {stars(BIG_DIPPER)}
      <path d="M158 113L169 30" {...dashed} />
      <path d="M170 12l3 8l9 1l-7 6l2 9l-7 -5l-8 5l2 -9l-7 -6l9 -1z" fill="var(--chosen)" />
      <path d="M170 42V128" {...thin} />
      <path d="M20 130H300" {...sea} />
    </>
  ),
  southernCross: (
    <>
      <path d="M111 9L102 32" {...thin} />
      <path d="M96 14L126 29" {...ink} />
      {stars(SOUTHERN_CROSS, 3)}
      <path d="M126 29L245 107" {...dashed} />
      <circle cx={250} cy={110} r={5} {...chosen} />
      <path d="M250 116V122" {...chosen} />
      <Head x={250} y={131} turn={90} fill="var(--chosen)" />
      <path d="M20 132H300" {...sea} />
    </>
  ),
  sunDeclination: (
    <>
      <path d="M20 70H300" {...thin} />
      <path d="M20 24H300M20 116H300" {...dashed} />
      <path d="M20 113C50 106 66 88 82 70S120 24 152 24S204 50 220 70S262 116 288 116L300 115" {...chosen} />
      <Sun x={152} y={24} r={6} />
      <Sun x={288} y={116} r={6} />
      <circle cx={82} cy={70} r={4} {...solid} />
      <circle cx={220} cy={70} r={4} {...solid} />
    </>
  ),
  sunGlobe: (
    <>
      <circle cx={130} cy={70} r={58} {...ink} />
      <ellipse cx={130} cy={70} rx={22} ry={58} {...thin} />
      <ellipse cx={130} cy={70} rx={44} ry={58} {...thin} />
      <path d="M72 70H188" {...thin} />
      <circle cx={152} cy={58} r={5} fill="var(--chosen)" />
      <path d="M152 58L268 32" {...dashed} />
      <path d="M142 58H100" {...chosen} />
      <Head x={92} y={58} turn={180} fill="var(--chosen)" />
      <Sun x={280} y={30} r={11} />
    </>
  ),
  measureLan: (
    <>
      <path d="M30 122H296M30 122V14" {...thin} />
      <path d="M44 112Q163 -56 282 112" {...ink} />
      <path d="M86 65H240" {...dashed} />
      <circle cx={86} cy={65} r={5} fill="var(--chosen)" />
      <circle cx={240} cy={65} r={5} fill="var(--chosen)" />
      <path d="M163 28V122" {...chosen} />
      <Sun x={163} y={22} />
    </>
  ),
  visibleRange: (
    <>
      <path d="M10 122Q160 62 310 122" {...sea} />
      <Boat x={44} y={106} scale={1.1} />
      <path d="M44 91H276" {...dashed} />
      <path d="M268 108l4 -60h10l4 64z" {...solid} />
      <path d="M270 46h14v-8h-14z" fill="var(--chosen)" />
      <circle cx={160} cy={92} r={4} {...chosen} />
    </>
  ),
  cloudCaps: (
    <>
      <path d="M10 112H310" {...sea} />
      <path d="M196 112Q226 84 252 112" {...dashed} />
      <path
        d="M184 78q-16 0 -16 -13t16 -13q4 -20 26 -20t28 14q24 -6 30 12t-14 20z"
        {...ink}
        fill="var(--raised)"
      />
      <path d="M60 40q-8 0 -8 -6t9 -6q4 -8 13 -6t10 8q10 0 10 5t-9 5z" {...thin} />
      <path d="M104 34h20" {...thin} />
      <Head x={132} y={34} fill="var(--soft)" />
      <Boat x={56} y={110} />
    </>
  ),
  courseErrors: (
    <>
      <Hull x={34} y={98} turn={90} />
      <path d="M56 98H276" {...dashed} />
      <path d="M56 98L276 48" {...ink} />
      <Head x={284} y={46} turn={-13} />
      <circle cx={280} cy={98} r={6} fill="var(--chosen)" />
      <path d="M280 56V88" {...chosen} />
      <path d="M126 98A70 70 0 0 0 124 83" {...chosen} />
    </>
  ),
  leeway: (
    <>
      <Hull x={200} y={70} turn={90} />
      <path d="M184 70H60" {...dashed} />
      <path d="M184 70L62 36" {...chosen} />
      <path d="M110 70A74 74 0 0 1 113 50" {...ink} />
      {[150, 200, 250].map((x) => (
        <g key={x}>
          <path d={`M${x} 8v20`} {...sea} />
          <Head x={x} y={36} turn={90} fill="var(--accent)" />
        </g>
      ))}
      <path d="M222 74L286 92" {...ink} />
      <Head x={294} y={94} turn={16} />
    </>
  ),
  drPlot: (
    <>
      <path
        d="M20 10V130M76 10V130M132 10V130M188 10V130M244 10V130M300 10V130M20 10H300M20 50H300M20 90H300M20 130H300"
        {...thin}
      />
      <path d="M44 112L112 84L180 72L256 34" {...ink} />
      {stars(
        [
          [44, 112],
          [112, 84],
          [180, 72],
          [256, 34],
        ],
        4,
      )}
      <circle cx={112} cy={84} r={8} {...chosen} />
      <circle cx={180} cy={72} r={14} {...chosen} />
      <circle cx={256} cy={34} r={22} {...chosen} />
    </>
  ),
} satisfies Record<string, ReactNode>;

/**
 * Follows the table, so a new picture extends the type by itself, and a misspelt id fails to
 * compile. With a plain Record annotation on the table, this would be just string.
 */
export type DrawingId = keyof typeof DRAWINGS;

/** One of the drawings. It is hidden from screen readers: the caption beside it says what it shows. */
export const Drawing = ({ id }: { id: DrawingId }) => (
  <svg viewBox="0 0 320 140" aria-hidden>
    {DRAWINGS[id]}
  </svg>
);
