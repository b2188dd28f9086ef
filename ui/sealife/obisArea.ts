import { type Box, foldLongitude } from '../../common/sphere';

const polygon = ({ south, west, north, east }: Box) => {
  const corners = [
    [west, south],
    [east, south],
    [east, north],
    [west, north],
    [west, south],
  ];
  return `POLYGON((${corners.map(([lng = 0, lat = 0]) => `${Number(lng.toFixed(2))} ${Number(lat.toFixed(2))}`).join(',')}))`;
};

/** An area as the polygons that OBIS, the database of marine species, takes. One across 180° is split into two. */
export function obisGeometries(box: Box): string[] {
  const span = box.east - box.west;
  if (span >= 360) return [polygon({ ...box, west: -180, east: 180 })];
  const west = foldLongitude(box.west);
  const east = west + span;
  if (east <= 180) return [polygon({ ...box, west, east })];
  return [polygon({ ...box, west, east: 180 }), polygon({ ...box, west: -180, east: east - 360 })];
}
