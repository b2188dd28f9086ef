import { execFile } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { promisify } from 'node:util';
import { DatabaseSync } from '@photostructure/sqlite';
import type { Geometry } from 'geojson';
import { readWkb } from './wkb';

const run = promisify(execFile);

/** Soundings as single points with their depth; updates that lie beside the cell are applied. */
const READING =
  'SPLIT_MULTIPOINT=ON,ADD_SOUNDG_DEPTH=ON,LNAM_REFS=OFF,RETURN_LINKAGES=OFF,UPDATES=APPLY,RECODE_BY_DSSI=ON';

export const NEEDS_GDAL = 'ogr2ogr not found: install gdal-bin';

/** An object of a cell, with its attributes under their S-57 names. Lists are JSON texts. */
export interface CellObject {
  /** Its class, "DEPARE". */
  s57: string;
  attributes: Record<string, string | number>;
  geometry: Geometry;
}

export interface Cell {
  name: string;
  /** "2024-04-16". */
  date: string;
  /** Its compilation scale: 12000 is finer than 80000. */
  scale: number;
  /** All objects, or those of some classes. They come in the same order each time. */
  objects(classes?: ReadonlySet<string>): CellObject[];
}

/** Reads a cell by way of a file in the given folder, which it can be read from again. */
export async function openCell(path: string, folder: string): Promise<Cell> {
  const name = basename(path).replace(/\.000$/i, '');
  const file = join(folder, `${name}.sqlite`);
  await rm(file, { force: true });
  await run(
    'ogr2ogr',
    ['-f', 'SQLite', '-lco', 'LAUNDER=NO', '-lco', 'SPATIAL_INDEX=NO', '-gt', 'unlimited', file, path],
    { env: { ...process.env, OGR_S57_OPTIONS: READING }, maxBuffer: 64e6 },
  ).catch((error: NodeJS.ErrnoException & { stderr?: string }) => {
    if (error.code === 'ENOENT') throw new Error(NEEDS_GDAL);
    throw new Error(`${name}: ${error.stderr?.trim().split('\n')[0] || error.message}`);
  });
  const read = <T>(query: (database: InstanceType<typeof DatabaseSync>) => T): T => {
    const database = new DatabaseSync(file, { readOnly: true });
    try {
      return query(database);
    } finally {
      database.close();
    }
  };
  const described = read((database) => database.prepare('SELECT * FROM DSID').get()) as Row;
  return {
    name,
    date: dateOf(described.DSID_UADT) ?? dateOf(described.DSID_ISDT) ?? '',
    scale: Number(described.DSPM_CSCL) || 50_000,
    objects: (classes) => read((database) => readObjects(database, classes)),
  };
}

type Row = Record<string, unknown>;

function dateOf(value: unknown): string | null {
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)$/.exec(String(value)) ?? [];
  return year ? `${year}-${month}-${day}` : null;
}

/** What keeps the cell's records in order, and says nothing of the sea. */
const INTERNAL = new Set(
  'OGC_FID GEOMETRY RCID PRIM GRUP OBJL RVER AGEN LNAM LNAM_REFS FFPT_RIND SCAMIN SCAMAX SORIND SORDAT TXTDSC NTXTDS'.split(
    ' ',
  ),
);

function readObjects(database: InstanceType<typeof DatabaseSync>, classes?: ReadonlySet<string>) {
  const tables = database.prepare('SELECT f_table_name AS name FROM geometry_columns').all() as {
    name: string;
  }[];
  const objects: CellObject[] = [];
  for (const { name } of tables) {
    const s57 = name.toUpperCase();
    if (classes && !classes.has(s57)) continue;
    for (const row of database.prepare(`SELECT * FROM "${name}"`).all() as Row[]) {
      const geometry = row.GEOMETRY instanceof Uint8Array ? readWkb(row.GEOMETRY) : null;
      if (geometry) objects.push({ s57, attributes: attributesOf(row), geometry });
    }
  }
  return objects;
}

/** Most columns of most rows are empty, and there are thousands of soundings. */
function attributesOf(row: Row): CellObject['attributes'] {
  const attributes: CellObject['attributes'] = {};
  for (const name in row) {
    const value = row[name];
    if (value === null || value === '' || value === '[]' || value === '<Null>' || INTERNAL.has(name))
      continue;
    attributes[name] = value as string | number;
  }
  return attributes;
}
