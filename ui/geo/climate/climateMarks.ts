/** The small pictures and measures of the climate layers. */
import { RAD } from '../../../common/angles';
import { longitudeDifference } from '../../../common/sphere';
import { isNamedZone, type OceanZone } from './oceanZones';
import type { ZoneMonth } from './zoneMonth';

export const WIND_ROSE_ICON_PX = 80;

const CENTRE = WIND_ROSE_ICON_PX / 2;
const RIM = 36;
const LONGEST_BAR = 30;
const SHORTEST_BAR = 4;
const HALF_BAR_WIDTH = 3;
const GOLD = '#f59e0b';

const shortest = (value: number) => String(Number(value.toFixed(2)));

/** Green for calm air, yellow at 15 knots, red from 30. */
function windHue(speedKn: number): number {
  return Math.max(0, 120 - (speedKn / 30) * 120);
}

/** One sector: from the centre towards where the wind comes from. */
function bar(sector: number, length: number, speedKn: number): string {
  const angle = (sector * Math.PI) / 4;
  const [right, up] = [Math.sin(angle), Math.cos(angle)];
  const corners = [
    [SHORTEST_BAR, -HALF_BAR_WIDTH],
    [length, -HALF_BAR_WIDTH],
    [length, HALF_BAR_WIDTH],
    [SHORTEST_BAR, HALF_BAR_WIDTH],
  ].map(([out = 0, side = 0]) => {
    const x = CENTRE + out * right + side * up;
    const y = CENTRE - out * up + side * right;
    return `${shortest(x)},${shortest(y)}`;
  });
  const fill = `hsl(${shortest(windHue(speedKn))}, 80%, 55%)`;
  return `<polygon points="${corners.join(' ')}" fill="${fill}" opacity="0.9"/>`;
}

function rim(selected: boolean, galesPercent: number, galesColoured: boolean): string {
  if (selected) return `stroke="${GOLD}" stroke-width="2.5"`;
  const colour = galesColoured && galesPercent > 5 ? (galesPercent > 15 ? '#dc2626' : '#d97706') : '#1e4080';
  return `stroke="${colour}" stroke-width="1.5"`;
}

/** A month's wind rose as an image. The longest bar always has the same length. */
export function windRoseSvg(
  { windRose }: Pick<ZoneMonth, 'windRose'>,
  selected: boolean,
  galesPercent: number,
  galesColoured: boolean,
): string {
  const most = Math.max(0, ...windRose.map(({ percent }) => percent));
  const circle = (radius: number, look: string) =>
    `<circle cx="${CENTRE}" cy="${CENTRE}" r="${radius}" ${look}/>`;
  const grid = 'fill="none" stroke="#1a3a6b" stroke-width="0.5"';
  const [near, far] = [CENTRE - LONGEST_BAR, CENTRE + LONGEST_BAR];
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${WIND_ROSE_ICON_PX}" height="${WIND_ROSE_ICON_PX}">`,
    circle(RIM, `fill="#0a162899" ${rim(selected, galesPercent, galesColoured)}`),
    ...[0.33, 0.66, 1].map((part) => circle(part * LONGEST_BAR, `${grid} stroke-dasharray="2,2"`)),
    `<path d="M${CENTRE} ${near}V${far}M${near} ${CENTRE}H${far}" ${grid}/>`,
    ...windRose.map(({ percent, avgSpeed }, i) =>
      bar(i, most === 0 ? 0 : (percent / most) * LONGEST_BAR, avgSpeed),
    ),
    circle(3, `fill="${GOLD}"`),
    selected ? circle(RIM, `fill="none" stroke="${GOLD}" stroke-width="2.5" opacity="0.8"`) : '',
    '</svg>',
  ].join('');
}

/** Distance in pixels at which two roses have room beside each other. */
const ROOM_PX = WIND_ROSE_ICON_PX;

/** So that the same grid points stay on the chart while others join them. */
const isOnWideGrid = ({ lat, lng }: OceanZone) => lat % 20 === 0 && lng % 20 === 0;

/** The zones whose roses have room on the chart, those with a name first. The selected one always has its own. */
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
  const rank = (zone: OceanZone) =>
    [
      isNamedZone(zone) && isSelected(zone),
      isNamedZone(zone),
      isSelected(zone),
      isOnWideGrid(zone),
      true,
    ].indexOf(true);
  const placed: OceanZone[] = [];
  for (const zone of [...zones].sort((a, b) => rank(a) - rank(b)))
    if (isSelected(zone) || placed.every((other) => pixelsApart(zone, other) >= ROOM_PX)) placed.push(zone);
  return placed;
}

export function currentLineWeight(speedKn: number): number {
  return Math.max(1.2, Math.min(4, 1.2 * speedKn));
}

/** Every how many segments a current has an arrow. */
export function currentArrowStride(zoom: number): number {
  if (zoom <= 2) return 4;
  return { 3: 3, 4: 2 }[zoom] ?? 1;
}

export const RADAR_RADIUS = 77;

/** A month's rose as one shape around 0, 0, north up; `scale` is the share that reaches the rim. */
export function windRadar({ windRose }: Pick<ZoneMonth, 'windRose'>) {
  const most = Math.max(0, ...windRose.map(({ percent }) => percent));
  const scale = Math.max(10, Math.ceil(most / 5) * 5);
  const at = (turn: number, radius: number) => {
    const angle = turn * 2 * Math.PI;
    return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) };
  };
  const sectors = windRose.map((sector, i) => {
    const turn = i / windRose.length;
    const half = 0.5 / windRose.length;
    return {
      ...sector,
      point: at(turn, (sector.percent / scale) * RADAR_RADIUS),
      label: at(turn, RADAR_RADIUS + 14),
      /** The piece of the disc that stands for the sector, to point at. */
      corners: [at(turn - half, RADAR_RADIUS), at(turn, RADAR_RADIUS), at(turn + half, RADAR_RADIUS)],
    };
  });
  return { scale, sectors };
}
