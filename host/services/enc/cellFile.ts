import { execFile } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { DatabaseSync } from '@photostructure/sqlite';
import type { Geometry } from 'geojson';
import { GDAL_MISSING, GDAL_WITHOUT_DATA } from '../../../common/encCharts';
import { CellFault, withMissingUpdates } from './exchangeFile';
import { gdalEnvironment } from './gdal';
import { readWkb } from './wkb';

const run = promisify(execFile);

/** Soundings as single points with their depth; updates that lie beside the cell are applied. */
const READING =
  'SPLIT_MULTIPOINT=ON,ADD_SOUNDG_DEPTH=ON,LNAM_REFS=OFF,RETURN_LINKAGES=OFF,UPDATES=APPLY,RECODE_BY_DSSI=ON';

const COMPLAINT = /(?<=^(?:ERROR|Warning) \d+: ).*/gm;
/** Of river charts, whose own attributes GDAL may not know and whose classes it joins. Other whole cells give no complaint. */
const OF_RIVERS =
  /^Layer creation options|^Illegal feature attribute id .* of 17\d{3}\b|^Attributes [a-z_]+ ignored/;

/** The code that official charts have for their units. In feet, a low bridge would read as a high one. */
const METRES = 1;

/** No cell can be read on this computer, whatever is in it. */
export class GdalFault extends Error {}

/** The layers of a cell whose objects GDAL can't name, because it lacks the list of their classes. */
const NAMELESS = ['POINT', 'LINE', 'AREA'];

/** An object of a cell, with its attributes under their S-57 names. Lists are JSON texts. */
export interface CellObject {
  /** Its class, "DEPARE". */
  s57: string;
  attributes: Record<string, string | number>;
  geometry: Geometry;
}

export interface Cell {
  name: string;
  /** Of its edition or of its latest update, "2024-04-16". */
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
  const whole = await withMissingUpdates(path, folder);
  const { stderr } = await run(
    'ogr2ogr',
    ['-f', 'SQLite', '-lco', 'LAUNDER=NO', '-lco', 'SPATIAL_INDEX=NO', '-gt', 'unlimited', file, whole],
    { env: { ...gdalEnvironment(), OGR_S57_OPTIONS: READING }, maxBuffer: 64e6 },
  ).catch((error: NodeJS.ErrnoException & { stderr?: string }) => {
    if (error.code === 'ENOENT') throw new GdalFault(GDAL_MISSING);
    const [reason = 'no chart cell that can be read'] = error.stderr?.match(COMPLAINT) ?? [];
    throw new CellFault(name, reason);
  });
  await rm(dirname(whole), { recursive: true });
  // GDAL leaves out what it can't read, a buoy or all depths, and still ends well.
  const leftOut = stderr.match(COMPLAINT)?.find((complaint) => !OF_RIVERS.test(complaint));
  if (leftOut) throw new CellFault(name, leftOut);
  const read = <T>(query: (database: Database) => T): T => {
    const database = new DatabaseSync(file, { readOnly: true });
    try {
      return query(database);
    } finally {
      database.close();
    }
  };
  const described = read((database) => database.prepare('SELECT * FROM DSID').get()) as Row;
  if ([described.DSPM_DUNI, described.DSPM_HUNI].some((unit) => (unit ?? METRES) !== METRES)) {
    throw new CellFault(name, 'its depths and heights aren’t in metres');
  }
  const tables = read(usedTables);
  if (tables.some(({ s57 }) => NAMELESS.includes(s57))) throw new GdalFault(GDAL_WITHOUT_DATA);
  if (read(hasDamagedObject)) throw new CellFault(name, 'an object can’t be read');
  return {
    name,
    // An update moves the day of issue on, and leaves the other at the cell's own edition.
    date: [described.DSID_UADT, described.DSID_ISDT].map(dateOf).sort().at(-1) ?? '',
    scale: Number(described.DSPM_CSCL) || 50_000,
    objects: (classes) =>
      read((database) =>
        tables.flatMap((table) => (!classes || classes.has(table.s57) ? objectsOf(database, table) : [])),
      ),
  };
}

type Row = Record<string, unknown>;

function dateOf(value: unknown): string {
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)$/.exec(String(value)) ?? [];
  return year ? `${year}-${month}-${day}` : '';
}

/** What keeps the cell's records in order, and says nothing of the sea. */
const INTERNAL = new Set(
  'OGC_FID GEOMETRY RCID PRIM GRUP OBJL RVER AGEN LNAM LNAM_REFS FFPT_RIND SCAMIN SCAMAX SORIND SORDAT TXTDSC NTXTDS'.split(
    ' ',
  ),
);

type Database = InstanceType<typeof DatabaseSync>;

/** GDAL takes over, without a complaint, what has no place or no class because its record is damaged. */
function hasDamagedObject(database: Database): boolean {
  const layers = database.prepare('SELECT f_table_name AS name FROM geometry_columns').all() as Row[];
  return layers.some(({ name }) =>
    database
      .prepare(
        `SELECT 1 FROM "${name}" WHERE OBJL NOT BETWEEN 1 AND 65534 OR PRIM NOT IN (1, 2, 3, ${NO_PLACE})
          OR (GEOMETRY IS NULL AND (PRIM <> ${NO_PLACE} OR OBJL < ${FIRST_WITHOUT_PLACE})) LIMIT 1`,
      )
      .get(),
  );
}

/** In place of point, line or area: a collection of other objects. */
const NO_PLACE = 255;
/** Below it are the classes of what lies in the sea, each at its place. */
const FIRST_WITHOUT_PLACE = 300;

interface Table {
  s57: string;
  query: string;
}

/**
 * The classes of a cell. Most of their columns are empty, and a cell is read several times. River charts write classes and
 * attributes of their own in small letters, "restrn", and mean the same.
 */
function usedTables(database: Database): Table[] {
  const found = database.prepare('SELECT f_table_name AS name FROM geometry_columns').all() as {
    name: string;
  }[];
  return found.map(({ name }) => {
    const columns = (database.prepare(`PRAGMA table_info("${name}")`).all() as { name: string }[])
      .map((column) => column.name)
      .filter((column) => !INTERNAL.has(column.toUpperCase()));
    const counts = columns.map(
      (column) => `SUM("${column}" IS NOT NULL AND "${column}" <> '[]') AS "${column}"`,
    );
    const filled = (database.prepare(`SELECT ${counts.join()} FROM "${name}"`).get() ?? {}) as Record<
      string,
      number
    >;
    const used = columns
      .filter((column) => filled[column])
      .map((column) => `"${column}" AS "${column.toUpperCase()}"`);
    return { s57: name.toUpperCase(), query: `SELECT ${['GEOMETRY', ...used].join()} FROM "${name}"` };
  });
}

function objectsOf(database: Database, { s57, query }: Table): CellObject[] {
  return (database.prepare(query).all() as Row[]).flatMap(({ GEOMETRY, ...row }) => {
    const geometry = GEOMETRY instanceof Uint8Array ? readWkb(GEOMETRY) : null;
    return geometry ? [{ s57, attributes: attributesOf(row), geometry }] : [];
  });
}

function attributesOf(row: Row): CellObject['attributes'] {
  const attributes: CellObject['attributes'] = {};
  for (const name in row) {
    const value = row[name];
    if (value === null || value === '' || value === '[]' || value === '<Null>') continue;
    attributes[name] = value as string | number;
  }
  return attributes;
}
