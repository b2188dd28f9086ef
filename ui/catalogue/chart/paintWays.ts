import type { LatLng } from '../../../common/sphere';
import { CHART_FONT, INK, type OccupiedSpace, PAPER } from '../../core/map/canvas/chartText';
import { type Mark, marksOf } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import { type ChartLine, paintLines } from '../../core/map/canvas/paintLines';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { writeDistances, writeInBox } from '../../planning/routes/writeDistances';
import type { RouteVariant } from '../passages';

/** A variant of a passage, and how it is drawn. */
export interface DrawnWay {
  variant: RouteVariant;
  colour: string;
  /** Written at its line, near the middle; may be empty. */
  label: string;
  /** The chosen variant is drawn on top, with the names of its waypoints. */
  isChosen: boolean;
}

export interface WaypointMark extends LatLng {
  name: string;
  role: 'departure' | 'intermediate' | 'arrival';
  way: DrawnWay;
}

const RADIUS_PX = { departure: 7, intermediate: 4, arrival: 7 };
/** Distance from a waypoint's edge to the middle of its name. */
const NAME_OFFSET_PX = 14;
/** Distance of the title above the line. */
const TITLE_OFFSET_PX = 14;
const BOLD = CHART_FONT.replace('11px', 'bold 11px');

const waypointMarks = (way: DrawnWay): WaypointMark[] =>
  way.variant.waypoints.map((point, i, waypoints) => ({
    ...point,
    role: i === 0 ? 'departure' : i === waypoints.length - 1 ? 'arrival' : 'intermediate',
    way,
  }));

const lineOf = ({ variant, colour, isChosen }: DrawnWay): ChartLine => ({
  path: variant.waypoints,
  colour,
  ...(isChosen ? { width: 4 } : { width: 2, opacity: 0.8, dash: [8, 5] }),
  isCased: true,
});

/** Paints lines, waypoints and, where there is room, names. Returns the waypoints' hit areas. */
export function paintWays(
  context: CanvasRenderingContext2D,
  frame: Frame,
  ways: readonly DrawnWay[],
  takenRoom: OccupiedSpace,
  nameOf: (mark: WaypointMark) => string,
  title?: { text: string; colour: string; position: LatLng },
): Mark<WaypointMark>[] {
  const chosenLast = [...ways].sort((a, b) => Number(a.isChosen) - Number(b.isChosen));
  paintLines(context, frame, chosenLast.map(lineOf));
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.font = BOLD;
  const marks = chosenLast.flatMap((way) =>
    waypointMarks(way)
      .filter(({ role }) => way.isChosen || role !== 'intermediate')
      .flatMap((point) => marksOf(frame, [point], RADIUS_PX[point.role])),
  );
  for (const mark of marks) paintWaypoint(context, mark);
  if (title)
    for (const { x, y } of marksOf(frame, [title.position], 0))
      writeInBox(context, title.text, x, y - TITLE_OFFSET_PX, title.colour, takenRoom);
  for (const { x, y, radius } of marks)
    takenRoom.take({ left: x - radius, top: y - radius, width: 2 * radius, height: 2 * radius });
  for (const way of ways) writeLabel(context, frame, way, takenRoom);
  const endsFirst = marks.toSorted((a, b) => b.radius - a.radius);
  for (const { item, x, y, radius } of endsFirst) {
    const name = item.way.isChosen ? nameOf(item) : '';
    const offsetPx = radius + NAME_OFFSET_PX;
    if (name && !writeInBox(context, name, x, y - offsetPx, PAPER, takenRoom))
      writeInBox(context, name, x, y + offsetPx, PAPER, takenRoom);
  }
  for (const { variant, colour } of ways)
    writeDistances(context, frame, variant.waypoints, [], colour, takenRoom);
  context.textAlign = 'start';
  return marks.reverse(); // the topmost first: of marks at one position, the hit test takes the first
}

/** Where along a way its label can stand, in tenths, and how far below the line. The first place with room is taken. */
const LABEL_PLACES = [5, 4, 6, 3, 7, 2, 8, 1, 9];
const LABEL_OFFSETS_PX = [0, -18, 18, -36, 36];

/** Writes a way's label on its line or beside it. */
function writeLabel(
  context: CanvasRenderingContext2D,
  frame: Frame,
  { variant, label, colour }: DrawnWay,
  takenRoom: OccupiedSpace,
) {
  if (!label) return;
  const places = resampleRouteEveryNm(variant.waypoints, variant.distanceNm / 10);
  const marks = marksOf(
    frame,
    LABEL_PLACES.flatMap((i) => places[i] ?? []),
    0,
  );
  marks.some(({ x, y }) =>
    LABEL_OFFSETS_PX.some((offset) => writeInBox(context, label, x, y + offset, colour, takenRoom)),
  );
}

/** Paints a disc for the departure, a diamond for the arrival and a small dot for a waypoint between them. */
function paintWaypoint(context: CanvasRenderingContext2D, { item, x, y, radius }: Mark<WaypointMark>) {
  context.beginPath();
  if (item.role === 'arrival') {
    context.moveTo(x, y - radius);
    for (const [dx, dy] of [
      [radius, 0],
      [0, radius],
      [-radius, 0],
    ] as const)
      context.lineTo(x + dx, y + dy);
    context.closePath();
  } else context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fillStyle = item.way.colour;
  context.fill();
  context.lineWidth = 2;
  context.strokeStyle = item.role === 'intermediate' ? INK : PAPER;
  context.stroke();
}
