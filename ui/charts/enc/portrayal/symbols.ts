/** The symbols of marks and dangers, as SVG documents in data URLs. Each is a square, centred on the object's position. */

const svgUrl = (shapes: string, side = 24) =>
  `data:image/svg+xml;charset=utf-8,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}" viewBox="0 0 ${side} ${side}">${shapes}</svg>`,
  )}`;

/** The colours of a mark's body and of its outline. */
export interface Paint {
  /**
   * May be "none", which draws the outline alone, as over the stripes of a cardinal mark.
   */
  fill: string;
  line: string;
}

/**
 * The shape is a tag's name with its geometry, without brackets, since the paint is appended as
 * further attributes before the tag is closed.
 */
const body = (shape: string, { fill, line }: Paint, width = 1.5) =>
  `<${shape} fill="${fill}" stroke="${line}" stroke-width="${width}"/>`;
/**
 * Without fill="none", SVG would fill even open paths with black. One path can hold several
 * separate strokes, each starting with its own M.
 */
const lines = (path: string, colour: string, width = 1.5) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"/>`;
const dot = (x: number, y: number, radius: number, colour: string, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}" opacity="${opacity}"/>`;

/**
 * The buoys leave at least 2 units to the edge of the 24-unit box, so that the outline, of which
 * half lies outside the shape, isn't clipped.
 */
export const conicalBuoy = (paint: Paint) => svgUrl(body('path d="M12 2 4 20H20Z"', paint));
export const canBuoy = (paint: Paint) =>
  svgUrl(body('rect x="4" y="4" width="16" height="16" rx="2"', paint));
export const sphericalBuoy = (paint: Paint) => svgUrl(body('circle cx="12" cy="12" r="9"', paint));
export const pillarBuoy = (paint: Paint) =>
  svgUrl(body('rect x="9" y="2" width="6" height="20" rx="1"', paint));
/**
 * Differs from the pillar buoy only in its width, 4 units instead of 6, and its square corners.
 */
export const sparBuoy = (paint: Paint) => svgUrl(body('rect x="10" y="2" width="4" height="20"', paint));

/** The cones of each cardinal mark, pointing up or down, and its stripes from the top: B is black, Y yellow. */
const CARDINALS = {
  N: { cones: ['M12 0 7 5.5H17Z', 'M12 6.5 7 12H17Z'], stripes: 'BY' },
  E: { cones: ['M12 0 7 5.5H17Z', 'M12 12 7 6.5H17Z'], stripes: 'BYB' },
  S: { cones: ['M12 5.5 7 0H17Z', 'M12 12 7 6.5H17Z'], stripes: 'YB' },
  W: { cones: ['M12 5.5 7 0H17Z', 'M12 6.5 7 12H17Z'], stripes: 'YBY' },
} as const;
/**
 * Follows from the keys above, so a quadrant can't be used without its cones and stripes.
 */
export type Quadrant = keyof typeof CARDINALS;

export interface MarkColours {
  /**
   * Apart from topmark because the two differ under the red filter: the body stays black there,
   * while the cones and balls turn white.
   */
  black: string;
  red: string;
  yellow: string;
  white: string;
  /** Colour of the cones or balls above the body. */
  topmark: string;
  line: string;
}

/** A cardinal mark, without cones if its quadrant is unknown. */
export function cardinalMark(quadrant: Quadrant | null, { yellow, black, topmark, line }: MarkColours) {
  // Without a quadrant the stripes are those of a south mark, so only the missing cones tell the
  // two apart.
  const { cones, stripes } = quadrant ? CARDINALS[quadrant] : { cones: [], stripes: 'YB' };
  // The stripes share 11 units below the cones, which end at y = 12. Two are 5.5 high each; the
  // three of "BYB" are about 3.67 high and start at 13, 16.67 and 20.33. The outline comes last,
  // or the stripes would cover its inner half.
  const height = 11 / stripes.length;
  return svgUrl(
    cones.map((cone) => `<path d="${cone}" fill="${topmark}"/>`).join('') +
      [...stripes]
        .map((stripe, i) => {
          const colour = stripe === 'B' ? black : yellow;
          return `<rect x="8.5" y="${13 + i * height}" width="7" height="${height}" fill="${colour}"/>`;
        })
        .join('') +
      body('rect x="8.5" y="13" width="7" height="10.5"', { fill: 'none', line }, 0.7),
  );
}

/**
 * Red parts lie on a white disc of radius 8 around (12, 15), with the outline on top. Their
 * corners sit on the circle: at x = 7, 5 units from the centre, it is √(64 − 25) ≈ 6.2 above and
 * below, hence y = 8.8 and 21.2. Moving or resizing the disc means recalculating these paths.
 */
export const safeWaterMark = ({ red, white, line }: MarkColours) =>
  svgUrl(
    `${body('circle cx="12" cy="3" r="2.5"', { fill: red, line }, 0.5)}${dot(12, 15, 8, white)}` +
      `<path d="M7 8.8A8 8 0 0 0 7 21.2ZM17 8.8A8 8 0 0 1 17 21.2ZM10.5 7.1h3v15.8h-3Z" fill="${red}"/>` +
      body('circle cx="12" cy="15" r="8"', { fill: 'none', line }, 1),
  );

/** Black with a red band, and two black balls above. */
export const isolatedDangerMark = ({ black, red, topmark, line }: MarkColours) =>
  svgUrl(
    dot(12, 3, 2.7, topmark) +
      dot(12, 9.3, 2.7, topmark) +
      body('rect x="8.5" y="13" width="7" height="10.5"', { fill: black, line }, 0.7) +
      `<rect x="8.5" y="16.5" width="7" height="3.5" fill="${red}"/>`,
  );

/**
 * The triangle stands on the post's upper end at y = 10, and both take the same paint.
 */
export const beacon = (paint: Paint) =>
  svgUrl(
    body('rect x="10" y="10" width="4" height="12"', paint, 1) + body('path d="M12 2 8 10H16Z"', paint, 1),
  );

/** A beacon with a cross as its topmark. */
export const specialBeacon = (paint: Paint) =>
  svgUrl(
    body('rect x="10" y="10" width="4" height="12"', paint, 1) +
      lines('M8 2 16 9M16 2 8 9', paint.line, 4) +
      lines('M8 2 16 9M16 2 8 9', paint.fill, 2),
  );
/**
 * Hull, mast and ball are painted in this order, so that the mast's outline lies over the hull's
 * edge at y = 14.
 */
export const lightVessel = (paint: Paint) =>
  svgUrl(
    body('path d="M2 14H22L18 21H6Z"', paint) +
      body('path d="M11 14V7H13V14Z"', paint, 1) +
      body('circle cx="12" cy="4.5" r="3"', paint, 1),
  );

/** A letter for the light's colour, which can't be seen under the red filter of night mode. */
const letter = (text: string, x: number, y: number) =>
  text &&
  `<text x="${x}" y="${y}" font-family="sans-serif" font-size="13" font-weight="700" text-anchor="middle" fill="#fff" stroke="#000" stroke-width="3" paint-order="stroke">${text}</text>`;

/**
 * The name is empty unless the caller passes a letter, and then no text is added. The letter is
 * painted last, with a black border beneath its white fill, to stay readable over the rays.
 */
export const majorLight = (colour: string, name = '') =>
  svgUrl(
    `${dot(12, 12, 4, colour, 0.9)}<g opacity=".7">${lines('M12 2V6M12 18V22M2 12H6M18 12H22', colour, 2)}</g>` +
      `<g opacity=".5">${lines('M5 5 8 8M16 16 19 19M5 19 8 16M16 8 19 5', colour)}</g>${letter(name, 12, 16.5)}`,
  );
/**
 * Uses a box of 16 units around (8, 8). Drawn at 16 px, and the major light at 24 px, one unit is
 * one pixel in both, so their letters are equally large.
 */
export const minorLight = (colour: string, name = '') =>
  svgUrl(
    `${dot(8, 8, 3, colour, 0.9)}<circle cx="8" cy="8" r="6" fill="none" stroke="${colour}" opacity=".4"/>${letter(name, 8, 12.5)}`,
    16,
  );

/** The shapes of objects below the surface, in lines of a width. */
const SUNKEN = {
  // The width is a parameter because sunkenDanger shrinks the shapes: its 2.4 times 0.7 is about
  // 1.7, close to the 1.5 of sunkenObject.
  wreck: (colour: string, width: number) => lines('M4 18Q12 10 20 18M12 6V14M8 8H16', colour, width),
  // The dot's radius is the line width, so it grows along with the lines.
  obstruction: (colour: string, width: number) =>
    lines('M12 4 4 20H20Z', colour, width) + dot(12, 15, width, colour),
  // The dots lie in the four corners of the cross, at each pairing of 8 and 16. They are joined
  // because adding an array to a string would put commas between them.
  rock: (colour: string, width: number) =>
    lines('M12 4V20M4 12H20', colour, width) +
    [8, 16].flatMap((x) => [8, 16].map((y) => dot(x, y, 1, colour))).join(''),
} as const;
export type SunkenObject = keyof typeof SUNKEN;

/**
 * Lines without a disc, for objects that are deep enough. Dangers get the filled disc instead.
 */
export const sunkenObject = (object: SunkenObject, colour: string) => svgUrl(SUNKEN[object](colour, 1.5));

/** A danger to this boat: a disc with the depth over it or, if that is unknown, with the object's shape. */
export function sunkenDanger(object: SunkenObject, depth: string | null, { fill, line }: Paint) {
  // Four characters, as in "10.0" or "-0.5", need the smaller type to fit into the disc; "3.0"
  // gets 11.5.
  const size = depth && depth.length > 3 ? 9 : 11.5;
  // SVG places text by its baseline, so it is lowered by 0.36 of the type size to centre the
  // digits: 16.14 for size 11.5. The shape is scaled before it is moved, which puts its middle at
  // x = 0.7 × 12 + 3.6 = 12.
  const content =
    depth === null
      ? `<g transform="translate(3.6 3) scale(.7)">${SUNKEN[object](line, 2.4)}</g>`
      : `<text x="12" y="${12 + 0.36 * size}" font-family="sans-serif" font-size="${size}" font-weight="700" text-anchor="middle" fill="${line}">${depth}</text>`;
  // The disc has to come first, since later shapes cover earlier ones.
  return svgUrl(body('circle cx="12" cy="12" r="11"', { fill, line }) + content);
}

export const platform = (colour: string) =>
  svgUrl(`${lines('M4 4H20V20H4Z', colour, 2)}${dot(12, 12, 3, colour)}`);
/**
 * The side of 16 has to match the centre at 8, or the dot would be off the object's position.
 */
export const pile = (colour: string) => svgUrl(dot(8, 8, 5, colour), 16);
export const pylon = (colour: string) => svgUrl(lines('M3 3H13V13H3ZM3 3 13 13M13 3 3 13', colour), 16);
/**
 * Four stakes about 5.3 units apart, on a common base line.
 */
export const fishStakes = (colour: string) =>
  svgUrl(lines('M2 20H22M4 20V5M9.3 20V5M14.7 20V5M20 20V5', colour, 1.7));
export const caution = (colour: string) =>
  svgUrl(
    `${lines('M12 3 2 21H22Z', colour, 2)}${lines('M12 9.5V14.5', colour, 2)}${dot(12, 18, 1.3, colour)}`,
  );
export const anchor = (colour: string) =>
  svgUrl(
    `<circle cx="12" cy="6" r="2.5" fill="none" stroke="${colour}" stroke-width="1.5"/>${lines('M12 8V20M6 18Q12 14 18 18M8 12H16', colour)}`,
  );
/**
 * Points to the top of the box. The head is painted over the end of the shaft, which stops at y =
 * 4, short of the tip.
 */
export const laneArrow = (colour: string) =>
  svgUrl(`${lines('M12 20V4', colour, 2)}<path d="M12 2 7 8H17Z" fill="${colour}"/>`);
export const fogSignal = (colour: string) =>
  svgUrl(
    `<path d="M4 12 10 8V16Z" fill="${colour}"/>${lines('M12 6Q20 12 12 18', colour)}${lines('M14 8Q20 12 14 16', colour, 1)}`,
  );
export const mooring = (colour: string) =>
  svgUrl(
    `<circle cx="8" cy="8" r="5" fill="none" stroke="${colour}" stroke-width="2"/>${dot(8, 8, 2, colour)}`,
    16,
  );
/**
 * The control points at y = 8 pull each arch up only halfway, to y = 12.
 */
export const bridge = (colour: string) =>
  svgUrl(lines('M2 16Q7 8 12 16Q17 8 22 16', colour, 2) + lines('M2 16V20M22 16V20', colour));
