import { foldLongitude, type LatLng } from '../../../common/sphere';

/** A waypoint in a file, with its name and remark if there are any. */
export interface NamedPosition extends LatLng {
  name?: string;
  note?: string;
  /** Its number on the chart; "4.1" for the first point between marks 4 and 5. Without one, its place in the file counts. */
  number?: string;
}

/** How a file format or a plotter writes names. */
export interface NameStyle {
  /** The sailor's name in characters that can be written. Empty if none is left. */
  written: (name: string) => string;
  /** The name of a waypoint that only has a number. */
  numbered: (number: string) => string;
  /** Tells places with the same name apart. */
  counted: (name: string, count: number) => string;
}

const PLAIN: NameStyle = {
  written: (name) => name,
  numbered: (number) => `WPT ${number}`,
  counted: (name, count) => `${name} ${count}`,
};

/** Identifies a position to four decimals. */
export const positionKey = ({ lat, lng }: LatLng) =>
  `${lat.toFixed(4)},${foldLongitude(Number(lng.toFixed(4)))}`;

/**
 * The names of a route's points in a file. Many plotters know points by their names alone, so no two places share one, not even in
 * other capitals. A place that the route comes back to keeps its name.
 */
export function pointNames(points: readonly NamedPosition[], style = PLAIN): string[] {
  const placesOfNames = new Map<string, string>();
  return points.map((point, i) => {
    const place = positionKey(point);
    const name = style.written(point.name ?? '') || style.numbered(point.number ?? String(i + 1));
    const isTaken = (text: string) => (placesOfNames.get(sameName(text)) ?? place) !== place;
    let ownName = name;
    for (let count = 2; isTaken(ownName); count++) ownName = style.counted(name, count);
    placesOfNames.set(sameName(ownName), place);
    return ownName;
  });
}

const sameName = (name: string) => name.replace(/\s+/g, ' ').trim().toUpperCase();
