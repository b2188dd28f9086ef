import { execFile } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';

const run = promisify(execFile);

type Pair = [lon: number, lat: number];

/** An object for `writeCell`. */
export interface DrawnObject {
  s57: keyof typeof CODES;
  /** A position, or the corners of an area. */
  shape: Pair | Pair[];
  attributes?: Record<string, unknown>;
}

/** Numbers of the S-57 classes in the tests. Those of river charts are in lower case. */
const CODES = {
  BOYLAT: 17, // lateral buoy
  boywtw: 17061, // buoy of a waterway
  CTNARE: 27, // caution area
  DEPARE: 42, // depth area
  LIGHTS: 75, // light
  LNDARE: 71, // land area
  M_COVR: 302, // coverage of the cell
  MIPARE: 83, // military practice area
  OBSTRN: 86, // obstruction
  PILPNT: 90, // pile
  RESARE: 112, // restricted area
  resare: 17005, // restricted area of a waterway
  TOPMAR: 144, // top mark
  TSSLPT: 148, // traffic lane
  UWTROC: 153, // rock
  WRECKS: 159, // wreck
};

/** Record codes of the geometry. */
const ISOLATED = 110;
const CONNECTED = 120;
const EDGE = 130;

/** The corners of a box. */
export const box = (west: number, south: number, east: number, north: number): Pair[] => [
  [west, south],
  [east, south],
  [east, north],
  [west, north],
];

/**
 * Writes a small S-57 cell with GDAL, or an update that adds objects to it. Fields and codes are those of the S-57 standard, in
 * which 255 stands for an empty field.
 */
export async function writeCell(
  path: string,
  scale: number,
  objects: readonly DrawnObject[],
  { update = 0, isUpdate = false, day = '20240101' } = {},
): Promise<void> {
  const workFolder = await mkdtemp(join(tmpdir(), 'cell-'));
  // The geometry has to come before the objects that refer to it.
  const layers = new Map<string, object[]>([
    ['IsolatedNode', []],
    ['ConnectedNode', []],
    ['Edge', []],
  ]);
  const add = (layer: string, properties: object, type: string, coordinates: unknown) => {
    const features = layers.get(layer) ?? [];
    features.push({ type: 'Feature', properties, geometry: { type, coordinates } });
    layers.set(layer, features);
  };
  const record = { RVER: 1, RUIN: 1 };
  for (const [i, { s57, shape, attributes }] of objects.entries()) {
    const RCID = i + 1 + (isUpdate ? 1000 * update : 0);
    const isArea = Array.isArray(shape[0]);
    const corners = shape as Pair[];
    if (isArea) {
      add('ConnectedNode', { ...record, RCNM: CONNECTED, RCID }, 'Point', corners[0]);
      const end = (n: number) => ({
        [`NAME_RCNM_${n}`]: CONNECTED,
        [`NAME_RCID_${n}`]: RCID,
        [`ORNT_${n}`]: 255,
        [`USAG_${n}`]: 255,
        [`TOPI_${n}`]: n + 1,
        [`MASK_${n}`]: 255,
      });
      add('Edge', { ...record, RCNM: EDGE, RCID, ...end(0), ...end(1) }, 'LineString', corners.slice(1));
    } else add('IsolatedNode', { ...record, RCNM: ISOLATED, RCID }, 'Point', shape);
    const objectRecord = {
      RCID,
      PRIM: isArea ? 3 : 1,
      GRUP: s57 === 'LNDARE' || s57 === 'DEPARE' ? 1 : 2,
      OBJL: CODES[s57],
      RVER: 1,
      AGEN: 550,
      FIDN: scale + RCID - 1,
      FIDS: 1,
      NAME_RCNM: [isArea ? EDGE : ISOLATED],
      NAME_RCID: [RCID],
      ORNT: [isArea ? 1 : 255],
      USAG: [isArea ? 1 : 255],
      MASK: [isArea ? 2 : 255],
    };
    add(
      s57,
      { ...objectRecord, ...attributes },
      isArea ? 'Polygon' : 'Point',
      isArea ? [[...corners, corners[0]]] : shape,
    );
  }
  const layerElements: string[] = [];
  for (const [name, features] of layers) {
    if (features.length === 0) continue;
    const file = join(workFolder, `${name}.json`);
    await writeFile(file, JSON.stringify({ type: 'FeatureCollection', name, features }));
    layerElements.push(`<OGRVRTLayer name="${name}"><SrcDataSource>${file}</SrcDataSource></OGRVRTLayer>`);
  }
  const source = join(workFolder, 'cell.vrt');
  await writeFile(source, `<OGRVRTDataSource>${layerElements.join('')}</OGRVRTDataSource>`);
  const header = { CSCL: scale, UPDN: update, EXPP: isUpdate ? 2 : 1, ISDT: day, UADT: isUpdate ? '' : day };
  const options = Object.entries(header).flatMap(([name, value]) => ['-dsco', `S57_${name}=${value}`]);
  await run('ogr2ogr', ['-f', 'S57', ...options, path, source], {
    env: { ...process.env, OGR_S57_OPTIONS: 'RETURN_PRIMITIVES=ON,RETURN_LINKAGES=ON,LNAM_REFS=ON' },
  });
  await rm(workFolder, { recursive: true });
}
