import type { Geometry, Position } from 'geojson';

/** Reads a geometry as SQLite files of GDAL hold it: WKB, with or without heights, which are left out. */
export function readWkb(bytes: Uint8Array): Geometry | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let at = 0;
  const read = (): Geometry | null => {
    const little = view.getUint8(at) === 1;
    const code = view.getUint32(at + 1, little);
    at += 5;
    const hasHeight = code > 0x80000000 || (code & 0xffff) > 1000;
    const count = () => {
      at += 4;
      return view.getUint32(at - 4, little);
    };
    const position = (): Position => {
      const place = [view.getFloat64(at, little), view.getFloat64(at + 8, little)];
      at += hasHeight ? 24 : 16;
      return place;
    };
    const many = <T>(one: () => T): T[] => Array.from({ length: count() }, one);
    const parts = () => many(read) as unknown as { coordinates: never }[];
    switch ((code & 0xffff) % 1000) {
      case 1:
        return { type: 'Point', coordinates: position() };
      case 2:
        return { type: 'LineString', coordinates: many(position) };
      case 3:
        return { type: 'Polygon', coordinates: many(() => many(position)) };
      case 4:
        return { type: 'MultiPoint', coordinates: parts().map(({ coordinates }) => coordinates) };
      case 5:
        return { type: 'MultiLineString', coordinates: parts().map(({ coordinates }) => coordinates) };
      case 6:
        return { type: 'MultiPolygon', coordinates: parts().map(({ coordinates }) => coordinates) };
      default:
        return null;
    }
  };
  return read();
}
