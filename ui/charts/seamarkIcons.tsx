/** SVG shapes for the legend of the seamarks, each in a square of 20 by 20 units. */
import type { ReactNode } from 'react';
import { ANCHOR_PATH } from '../core/map/markup';

const WHITE = '#fff';

/**
 * With half of its stroke, the circle reaches from 1.25 to 18.75, and so stays inside the square.
 * The text is optional and always white, whatever the fill.
 */
export const circleMark = (fill: string, stroke: string, text?: string) => (
  <>
    <circle cx="10" cy="10" r="8" fill={fill} stroke={stroke} strokeWidth="1.5" />
    {text && (
      <text x="10" y="14" fontSize="8" fill={WHITE} textAnchor="middle" fontFamily="monospace">
        {text}
      </text>
    )}
  </>
);
export const triangleMark = (fill: string, stroke: string) => (
  <path d="M10 3 18 17H2z" fill={fill} stroke={stroke} strokeWidth="1.5" />
);
export const diamondMark = (fill: string, stroke: string) => (
  <path d="M10 2 18 10 10 18 2 10z" fill={fill} stroke={stroke} strokeWidth="1.5" />
);

/** A cardinal mark: two or three bands, from the top. */
export function bandMark(...colours: string[]): ReactNode {
  // Both layouts fill the height from 2 to 18. Two bands of 8 touch at 10; three bands of 5 start
  // at 2, 7.5 and 13, with gaps of 0.5. A fourth would end at 23.5, outside the square.
  const height = colours.length === 2 ? 8 : 5;
  const step = colours.length === 2 ? 8 : 5.5;
  // The index is the key because a mark can have the same colour twice, such as black, yellow,
  // black.
  return colours.map((fill, i) => (
    <rect
      key={i}
      x="4"
      y={2 + i * step}
      width="12"
      height={height}
      rx="1"
      fill={fill}
      stroke={WHITE}
      strokeWidth="0.5"
    />
  ));
}
export const stripedCircleMark = (fill: string, stripe: string) => (
  <>
    <circle cx="10" cy="10" r="8" fill={fill} stroke={WHITE} />
    <path d="M7 2h2v16H7zM11 2h2v16h-2z" fill={stripe} />
  </>
);
export const starMark = (fill: string) => (
  <path
    d="M10 2 12.5 7.5 18 8 14 12 15 18 10 15 5 18 6 12 2 8 7.5 7.5z"
    fill={fill}
    stroke={WHITE}
    strokeWidth="0.5"
  />
);
/**
 * A solid centre within a dashed ring.
 */
export const lightSign = (colour: string) => (
  <>
    <circle cx="10" cy="10" r="4" fill={colour} />
    <circle cx="10" cy="10" r="7" fill="none" stroke={colour} strokeDasharray="3 2" />
  </>
);
/** A sign that is drawn with a single line. */
const lineSign = (path: string, stroke: string, strokeDasharray?: string) => (
  <path d={path} fill="none" stroke={stroke} strokeWidth="1.5" strokeDasharray={strokeDasharray} />
);
/**
 * This and the other signs with fixed colours are finished elements, not functions like the marks
 * above.
 */
export const anchorSign = lineSign(ANCHOR_PATH, '#60a5fa');
export const wreckSign = lineSign('M4 16H16M7 16 10 6 13 16M6 11H14', '#94a3b8');
export const restrictedSign = (
  <>
    {lineSign('M3 3H17V17H3z', '#f87171', '3 2')}
    {lineSign('M3 3 17 17', '#f87171')}
  </>
);
/**
 * A wave through the middle point (10, 14). The two control points mirror each other around it, so
 * the halves join without a kink.
 */
export const cableSign = lineSign('M3 14Q7 6 10 14 13 22 17 14', '#a78bfa');
