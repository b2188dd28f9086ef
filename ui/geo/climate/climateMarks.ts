/** Wind rose icons, and the sizes of marks and lines, for the climate layers. */
import { RAD } from '../../../common/angles';
import { longitudeDifference } from '../../../common/sphere';
import { isNamedZone, type OceanZone } from './oceanZones';
import type { ZoneMonth } from './zoneMonth';

export const WIND_ROSE_ICON_PX = 80;

const CENTRE = WIND_ROSE_ICON_PX / 2;
const RIM = 36;
/** Radius of the outermost grid circle, which the longest bar reaches. */
const LONGEST_BAR = 30;
/** Radius at which all bars begin, so that the disc in the centre stays free. */
const BAR_START = 4;
const HALF_BAR_WIDTH = 3;
const GOLD = '#f59e0b';

/** At most two decimals, to keep the markup short. */
const shortNumber = (value: number) => String(Number(value.toFixed(2)));

/** Hue for a wind speed: green for calm, yellow at 15 knots, red from 30. */
function windHue(speedKn: number): number {
  return Math.max(0, 120 - (speedKn / 30) * 120);
}

/** The bar of one sector. Points from the centre to where the wind comes from. */
function bar(sector: number, length: number, speedKn: number): string {
  const angle = (sector * Math.PI) / 4;
  const [right, up] = [Math.sin(angle), Math.cos(angle)];
  const corners = [
    [BAR_START, -HALF_BAR_WIDTH],
    [length, -HALF_BAR_WIDTH],
    [length, HALF_BAR_WIDTH],
    [BAR_START, HALF_BAR_WIDTH],
  ].map(([out = 0, side = 0]) => {
    const x = CENTRE + out * right + side * up;
    const y = CENTRE - out * up + side * right;
    return `${shortNumber(x)},${shortNumber(y)}`;
  });
  const fill = `hsl(${shortNumber(windHue(speedKn))}, 80%, 55%)`;
  return `<polygon points="${corners.join(' ')}" fill="${fill}" opacity="0.9"/>`;
}

function rimStroke(selected: boolean, galesPercent: number, galesColoured: boolean): string {
  if (selected) return `stroke="${GOLD}" stroke-width="2.5"`;
  const colour = galesColoured && galesPercent > 5 ? (galesPercent > 15 ? '#dc2626' : '#d97706') : '#1e4080';
  return `stroke="${colour}" stroke-width="1.5"`;
}

/** Returns a month's wind rose as SVG markup. The bars are scaled so that the longest always reaches the outermost grid circle. */
export function windRoseSvg(
  { windRose }: Pick<ZoneMonth, 'windRose'>,
  selected: boolean,
  galesPercent: number,
  galesColoured: boolean,
): string {
  const maxPercent = Math.max(0, ...windRose.map(({ percent }) => percent));
  const circle = (radius: number, look: string) =>
    `<circle cx="${CENTRE}" cy="${CENTRE}" r="${radius}" ${look}/>`;
  const grid = 'fill="none" stroke="#1a3a6b" stroke-width="0.5"';
  const [near, far] = [CENTRE - LONGEST_BAR, CENTRE + LONGEST_BAR];
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${WIND_ROSE_ICON_PX}" height="${WIND_ROSE_ICON_PX}">`,
    circle(RIM, `fill="#0a162899" ${rimStroke(selected, galesPercent, galesColoured)}`),
    ...[0.33, 0.66, 1].map((part) => circle(part * LONGEST_BAR, `${grid} stroke-dasharray="2,2"`)),
    `<path d="M${CENTRE} ${near}V${far}M${near} ${CENTRE}H${far}" ${grid}/>`,
    ...windRose.map(({ percent, avgSpeed }, i) =>
      bar(i, maxPercent === 0 ? 0 : (percent / maxPercent) * LONGEST_BAR, avgSpeed),
    ),
    circle(3, `fill="${GOLD}"`),
    selected ? circle(RIM, `fill="none" stroke="${GOLD}" stroke-width="2.5" opacity="0.8"`) : '',
    '</svg>',
  ].join('');
}

/** Minimum distance between the centres of two roses. */
const MIN_DISTANCE_PX = WIND_ROSE_ICON_PX;

/**
 * Whether a zone belongs to the coarser 20° grid. Roses there are placed first, so that zooming in only adds roses and removes
 * none.
 */
const isOnWideGrid = ({ lat, lng }: OceanZone) => lat % 20 === 0 && lng % 20 === 0;

/** Returns the zones whose roses don't overlap at a zoom. Named zones take precedence, and the selected one is always included. */
export function zonesWithRose(
  zones: readonly OceanZone[],
  zoom: number,
  selectedId: string | null,
): OceanZone[] {
  const pixelsPerDegree = (256 * 2 ** zoom) / 360;
  const pixelsApart = (a: OceanZone, b: OceanZone) => {
    const north = (a.lat - b.lat) / Math.cos(((a.lat + b.lat) / 2) * RAD);
    return pixelsPerDegree * Math.hypot(longitudeDifference(a.lng, b.lng), north);
  };
  const isSelected = ({ id }: OceanZone) => id === selectedId;
  const precedence = (zone: OceanZone) => {
    if (isNamedZone(zone)) return isSelected(zone) ? 0 : 1;
    if (isSelected(zone)) return 2;
    return isOnWideGrid(zone) ? 3 : 4;
  };
  const placed: OceanZone[] = [];
  for (const zone of [...zones].sort((a, b) => precedence(a) - precedence(b))) {
    const hasRoom = placed.every((placedZone) => pixelsApart(zone, placedZone) >= MIN_DISTANCE_PX);
    if (isSelected(zone) || hasRoom) placed.push(zone);
  }
  return placed;
}

/** Line width of a current, in pixels. */
export function currentLineWeight(speedKn: number): number {
  return Math.max(1.2, Math.min(4, 1.2 * speedKn));
}

/** Returns n where every nth segment of a current has an arrow. */
export function currentArrowStride(zoom: number): number {
  if (zoom <= 2) return 4;
  return { 3: 3, 4: 2 }[zoom] ?? 1;
}

export const RADAR_RADIUS = 77;

/** Returns the points of a radar chart of a month's winds, centred on 0, 0, with north up. `scale` is the percentage at the rim. */
export function windRadar({ windRose }: Pick<ZoneMonth, 'windRose'>) {
  const maxPercent = Math.max(0, ...windRose.map(({ percent }) => percent));
  const scale = Math.max(10, Math.ceil(maxPercent / 5) * 5);
  /** The point at a share of a full turn, clockwise from north. */
  const pointAt = (turn: number, radius: number) => {
    const angle = turn * 2 * Math.PI;
    return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) };
  };
  const sectors = windRose.map((sector, i) => {
    const turn = i / windRose.length;
    const half = 0.5 / windRose.length;
    return {
      ...sector,
      point: pointAt(turn, (sector.percent / scale) * RADAR_RADIUS),
      label: pointAt(turn, RADAR_RADIUS + 14),
      /** Outer corners of the sector's hit area. */
      corners: [turn - half, turn, turn + half].map((edge) => pointAt(edge, RADAR_RADIUS)),
    };
  });
  return { scale, sectors };
}
