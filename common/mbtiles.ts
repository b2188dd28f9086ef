import type { ServiceMessage } from './servicesRegistry';
/** What an MBTiles file says of its chart. */
export interface MbtilesDescription {
  name: string;
  /** "png", "jpg", "webp" and "pbf" are the usual ones; "png" where the file is silent. */
  format: string;
  minZoom: number;
  maxZoom: number;
  /** West, south, east, north in degrees. */
  bounds?: [number, number, number, number];
}

/** A chart that the tile server reads where it lies on disk. */
export interface MbtilesChartMeta extends MbtilesDescription {
  id: string;
  filePath: string;
  /** A tile that the file holds could not be read. */
  damaged?: true;
}

export interface TileServerStatus {
  state: 'stopped' | 'starting' | 'running' | 'error';
  message: ServiceMessage;
  chartCount: number;
  port: number;
}

export interface MountedChart {
  chart: MbtilesChartMeta;
  sizeBytes: number;
}

/** What a search of a folder for charts has found. */
export interface ChartFolderScanResult {
  charts: MountedChart[];
  canceled?: true;
  /** The chosen folder. */
  root?: string;
  /** Files found, readable or not. */
  scanned?: number;
  /** Files that are no charts, and why. */
  refused?: { filePath: string; reason: string }[];
}

const DEFAULT_MAX_ZOOM = 18;

/** The last row of a name wins. */
export function readMbtilesMetadata(
  rows: Iterable<readonly [name: string, value: unknown]>,
  fileName: string,
): MbtilesDescription {
  const values = new Map([...rows].map(([name, value]) => [name, String(value ?? '')]));
  const bounds = (values.get('bounds') ?? '')
    .split(',')
    .map((part) => (part.trim() ? Number(part) : Number.NaN));
  return {
    name: chartName(values.get('name') ?? '', fileName),
    format: values.get('format') || 'png',
    minZoom: Number.parseInt(values.get('minzoom') ?? '', 10) || 0,
    maxZoom: Number.parseInt(values.get('maxzoom') ?? '', 10) || DEFAULT_MAX_ZOOM,
    ...(isArea(bounds) && { bounds }),
  };
}

/** Some tools write metres, or the corners the other way round: that would lead the sailor to a wrong place. */
function isArea(bounds: number[]): bounds is [number, number, number, number] {
  const [west = Number.NaN, south = Number.NaN, east = Number.NaN, north = Number.NaN, ...rest] = bounds;
  const isOnEarth = Math.max(Math.abs(west), Math.abs(east)) <= 360 && south >= -90 && north <= 90;
  return rest.length === 0 && isOnEarth && south <= north;
}

/** Many tools call every chart "Unnamed Map": then the file's name says more. */
function chartName(name: string, fileName: string): string {
  const trimmed = name.trim();
  if (trimmed && !/^unnamed(\s+map)?$/i.test(trimmed)) return trimmed;
  const bare = fileName.replace(/\.mbtiles$/i, '').replace(/\.zip$/i, '');
  return bare.replace(/[-_.]+/g, ' ');
}

/** A tile, its row counted from the north. */
export interface TileAddress {
  z: number;
  x: number;
  y: number;
}

/** The tile itself, then those that hold it, farther and farther out. */
export const tilesAround = ({ z, x, y }: TileAddress, levels: number): TileAddress[] =>
  Array.from({ length: Math.min(levels, z) + 1 }, (_, up) => ({ z: z - up, x: x >> up, y: y >> up }));

/** Rows of an MBTiles file are counted from the south, those of a web map from the north. */
export const flippedRow = (zoom: number, row: number) => 2 ** zoom - 1 - row;
