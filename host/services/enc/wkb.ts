import type { Geometry, Position } from 'geojson';

/** Parses a geometry in the format WKB, as GDAL writes it to SQLite files. Heights are left out. Null for an unknown type. */
export function readWkb(bytes: Uint8Array): Geometry | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let offset = 0;
  const read = (): Geometry | null => {
    const isLittleEndian = view.getUint8(offset) === 1;
    const code = view.getUint32(offset + 1, isLittleEndian);
    offset += 5;
    // Positions with heights are marked by a flag in the top bit, or by adding 1000 to the type.
    const hasHeight = code > 0x80000000 || (code & 0xffff) > 1000;
    const count = () => {
      offset += 4;
      return view.getUint32(offset - 4, isLittleEndian);
    };
    const position = (): Position => {
      const pair = [view.getFloat64(offset, isLittleEndian), view.getFloat64(offset + 8, isLittleEndian)];
      offset += hasHeight ? 24 : 16;
      return pair;
    };
    const list = <T>(readItem: () => T): T[] => Array.from({ length: count() }, readItem);
    const parts = () => list(read) as unknown as { coordinates: never }[];
    switch ((code & 0xffff) % 1000) {
      case 1:
        return { type: 'Point', coordinates: position() };
      case 2:
        return { type: 'LineString', coordinates: list(position) };
      case 3:
        return { type: 'Polygon', coordinates: list(() => list(position)) };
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
