import { arrowTowards } from '../../common/compass';
import { nightMarkColour, windSpeedColor } from '../core/map/colourScales';

/** The feathers of a wind barb: a pennant for 50 knots, a full line for 10, a half line for 5. */
export function windBarbFeathers(windKn: number): { pennants: number; full: number; half: number } {
  const fives = Math.round(windKn / 5);
  return { pennants: Math.floor(fives / 10), full: Math.floor((fives % 10) / 2), half: fives % 2 };
}

const CALM_BELOW_KN = 2.5;

/** Gusts are marked if they are stronger than the wind by more than this factor. */
const GUSTY = 1.3;

/**
 * A wind barb as a square SVG. Its feathered end points to where the wind comes from. The feathers are on the side of the
 * lower pressure, which is the other side south of the equator.
 */
export function windBarbSvg(
  windKn: number,
  fromDeg: number,
  gustKn: number,
  size: number,
  isSouth = false,
): string {
  const centre = size / 2;
  const colour = nightMarkColour(windSpeedColor(windKn));
  const width = size <= 20 ? 1.5 : 2;
  const svg = (content: string) =>
    `<svg width="${size}" height="${size}" viewBox="0 0 ${size} ${size}" overflow="visible" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round">${content}</svg>`;
  if (windKn < CALM_BELOW_KN) return svg(`<circle cx="${centre}" cy="${centre}" r="${0.2 * size}"/>`);

  const ring =
    gustKn > GUSTY * windKn
      ? `<circle cx="${centre}" cy="${centre}" r="${centre - 1}" stroke="${nightMarkColour(windSpeedColor(gustKn))}" stroke-width="1" stroke-dasharray="3 3" opacity=".6"/>`
      : '';
  const dot = `<circle cx="${centre}" cy="${centre}" r="1.5" fill="${colour}" stroke="none" opacity=".5"/>`;
  const { pennants, lines } = feathers(windKn, size);
  const staff = `<path d="M${centre} ${0.12 * size}V${0.88 * size}${lines}"/>`;
  const flags = pennants && `<path d="${pennants}" fill="${colour}" stroke="none"/>`;
  const mirrored = isSouth ? ` translate(${size}) scale(-1 1)` : '';
  return svg(
    `${ring}<g transform="rotate(${fromDeg} ${centre} ${centre})${mirrored}">${staff}${flags}</g>${dot}`,
  );
}

/** SVG paths from the staff's tip down: pennants, full lines, then the half line, which is never at the very tip. */
function feathers(windKn: number, size: number): { pennants: string; lines: string } {
  const { pennants, full, half } = windBarbFeathers(windKn);
  const centre = size / 2;
  let y = 0.12 * size;
  let flags = '';
  let lines = '';
  for (let i = 0; i < pennants; i++) {
    flags += `M${centre} ${y}l${0.35 * size} ${0.06 * size}L${centre} ${y + 0.12 * size}Z`;
    y += 0.12 * size + 1;
  }
  if (pennants > 0 && full + half > 0) y += 0.045 * size;
  for (let i = 0; i < full; i++) {
    lines += `M${centre} ${y}l${0.35 * size} ${-0.072 * size}`;
    y += 0.09 * size;
  }
  if (pennants + full === 0) y += 0.09 * size;
  if (half > 0) lines += `M${centre} ${y}l${0.175 * size} ${-0.045 * size}`;
  return { pennants: flags, lines };
}

/** An arrow character that points to where the wind blows. */
export const windFromArrow = (fromDeg: number): string => arrowTowards(fromDeg + 180);
