import h5wasm, { Dataset } from 'h5wasm/node';

/** The full coastline of GSHHG 2.3.7 (LGPL), from Debian's package `gmt-gshhg-full`. */
const SOURCE = '/usr/share/gmt-gshhg/binned_GSHHS_f.nc';

/** Positions are counted in parts of a degree, from 0° E and from the south pole. */
const PARTS = 65_535;

export interface Outline {
  level: 'land' | 'lake' | 'island in a lake';
  /** Closed, as alternating longitudes and latitudes. Longitudes are unwrapped and can lie beyond 180°. */
  shore: Float64Array;
}

const LEVELS: Readonly<Record<number, Outline['level']>> = { 1: 'land', 2: 'lake', 3: 'island in a lake' };

/** Reads all outlines of an area and more. The file has them in pieces, cut at every whole degree. */
export async function readOutlines(atLeastKm2: number): Promise<Outline[]> {
  await h5wasm.ready;
  const file = new h5wasm.File(SOURCE, 'r');
  const read = (name: string): Int32Array | Uint16Array | Float64Array => {
    const data = file.get(name);
    if (!(data instanceof Dataset)) throw new Error(`${SOURCE} has no ${name}`);
    const values = data.value as Int32Array | Int16Array | Float64Array;
    return values instanceof Int16Array
      ? new Uint16Array(values.buffer, values.byteOffset, values.length)
      : values;
  };
  const [firstPieces, pieceCounts] = [read('Id_of_first_segment_in_a_bin'), read('N_segments_in_a_bin')];
  const headers = read('Embedded_npts_levels_exit_entry_for_a_segment');
  const [outlineIds, firstPoints] = [read('Id_of_GSHHS_ID'), read('Id_of_first_point_in_a_segment')];
  const areas = read('The_km_squared_area_of_polygons');
  const [lngs, lats] = [
    read('Relative_longitude_from_SW_corner_of_bin'),
    read('Relative_latitude_from_SW_corner_of_bin'),
  ];

  const outlines = new Map<number, { level: Outline['level']; pieces: number[][] }>();
  for (const [square, first] of firstPieces.entries())
    for (let piece = first; piece < first + (pieceCounts[square] as number); piece++) {
      const id = outlineIds[piece] as number;
      const header = headers[piece] as number;
      const level = LEVELS[(header >> 6) & 7];
      if (!level || (areas[id] as number) < atLeastKm2) continue;
      const [west, south] = [(square % 360) * PARTS, (179 - Math.floor(square / 360)) * PARTS];
      const start = firstPoints[piece] as number;
      const points: number[] = [];
      for (let i = start; i < start + (header >> 9); i++)
        points.push(west + (lngs[i] as number), south + (lats[i] as number));
      const outline = outlines.get(id) ?? { level, pieces: [] };
      outline.pieces.push(points);
      outlines.set(id, outline);
    }
  file.close();
  return [...outlines.values()].flatMap(({ level, pieces }) =>
    joined(pieces).map((shore) => ({ level, shore })),
  );
}

const WORLD = 360 * PARTS;

const keyOf = (x = 0, y = 0) => `${x % WORLD},${y}`;

/** Joins pieces end to end to closed rings. */
function joined(pieces: readonly number[][]): Float64Array[] {
  const byStart = new Map<string, number[][]>();
  for (const piece of pieces) {
    const key = keyOf(piece[0], piece[1]);
    byStart.set(key, [...(byStart.get(key) ?? []), piece]);
  }
  const rings: Float64Array[] = [];
  for (const [start, pieces] of byStart)
    while (pieces.length > 0) {
      const ring: number[] = [];
      let key = start;
      for (let piece = pieces.pop(); piece; piece = byStart.get(key)?.pop()) {
        const [west = 0] = piece;
        const turn = Math.round(((ring.at(-2) ?? west) - west) / WORLD) * WORLD;
        for (let i = 0; i < piece.length; i += 2)
          ring.push((piece[i] as number) + turn, piece[i + 1] as number);
        key = keyOf(piece.at(-2), piece.at(-1));
      }
      if (key !== start) throw new Error('An outline is not closed: has the source changed its form?');
      rings.push(Float64Array.from(ring, (value, i) => value / PARTS - (i % 2) * 90));
    }
  return rings;
}
