// A program that converts S-57 cells into a chart of vector tiles, and a second file with their marks, dangers and rules:
//   node encConverter.js <a cell, or a folder of cells> -o <folder for the chart>
// It prints its progress, and the reason of a failure on the error output: with --json for the host, in both languages.
import { mkdir, mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, parse } from 'node:path';
import { parseArgs } from 'node:util';
import { Fault, reportOf, type Words } from '../../../common/fault';
import { messageOf } from '../../../common/messageOf';
import { moveFile } from '../../moveFile.mjs';
import { GdalFault, openCell } from './cellFile';
import { writeChart } from './chartFile';
import { chartObjects } from './chartObjects';
import { chartTiles } from './chartTiles';
import { CellFault } from './exchangeFile';
import { type Box, boxesTouch } from './shapes';
import { type ChartedCell, withCoverage } from './shownCells';

/** Maximum size of all cells together. The objects of a larger chart would need too much memory here and in the page. */
const MAX_BYTES = 1e9;

const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { output: { type: 'string', short: 'o' }, json: { type: 'boolean' } },
});
const [input] = positionals;
const report = (...words: Words) => console.log(values.json ? JSON.stringify(words) : words[0]);

const work = await mkdtemp(join(tmpdir(), 'enc-cells-'));
try {
  if (!input || !values.output) throw new Error('Usage: encConverter <cells> -o <folder>');
  await convert(input, values.output);
} catch (error) {
  console.error(values.json ? JSON.stringify(reportOf(error)) : messageOf(error));
  process.exitCode = 1;
} finally {
  await rm(work, { recursive: true, force: true });
}

async function convert(cellsPath: string, folder: string): Promise<void> {
  const { name } = parse(cellsPath);
  const files = await cellFiles(cellsPath);
  const sizes = await Promise.all(files.map(async (file) => (await stat(file)).size));
  if (sizes.reduce((sum, size) => sum + size, 0) > MAX_BYTES) {
    throw new Fault([
      `${files.length} cells are too many for one chart: add them in parts, state by state`,
      `${files.length} cellules sont trop pour une seule carte : ajoutez-les en plusieurs fois, par région`,
    ]);
  }
  const { cells, unread } = await readCells(files);
  await mkdir(folder, { recursive: true });
  const chart = join(folder, `${name}.mbtiles`);
  const objects = join(folder, `${name}.objects.json`);
  // Written under temporary names, so that an earlier chart stays intact until both files are complete.
  const parts = [chart, objects].map((path) => `${path}.part`);
  try {
    await writeFile(`${objects}.part`, JSON.stringify(chartObjects(cells)));
    const tiles = chartTiles(cells, (finished, total) => {
      const percent = Math.round((100 * finished) / total);
      report(`Drawing the chart: ${percent}%`, `Dessin de la carte : ${percent} %`);
    });
    writeChart(
      `${chart}.part`,
      { name, bounds: boundsOf(cells), view: boundsOf(mainCells(cells)), cells, unread },
      tiles,
    );
    await moveFile(`${objects}.part`, objects);
    await moveFile(`${chart}.part`, chart);
  } finally {
    for (const part of parts) await rm(part, { force: true });
  }
}

async function cellFiles(path: string): Promise<string[]> {
  if (!(await stat(path)).isDirectory()) return [path];
  const files = (await readdir(path)).filter((file) => /\.000$/i.test(file)).sort();
  return files.map((file) => join(path, file));
}

/** Opens the cells. Unreadable ones are skipped and listed. Throws if GDAL is missing, or if no cell can be read. */
async function readCells(files: readonly string[]) {
  const cells: ChartedCell[] = [];
  const failures: unknown[] = [];
  const unread: string[] = [];
  for (const [i, file] of files.entries()) {
    report(`Reading cell ${i + 1}/${files.length}`, `Lecture de la cellule ${i + 1}/${files.length}`);
    try {
      cells.push(withCoverage(await openCell(file, work)));
    } catch (error) {
      if (error instanceof GdalFault) throw error;
      failures.push(error);
      unread.push(error instanceof CellFault ? error.file : parse(file).name);
    }
  }
  if (cells.length === 0) throw failures[0] ?? new Fault(['No cells found', 'Aucune cellule trouvée']);
  return { cells, unread };
}

/**
 * The largest cell and those around it, as the chart's first view: if the view included distant cells, all of them would be too
 * small to see.
 */
function mainCells(cells: readonly ChartedCell[]): ChartedCell[] {
  const sideOf = ([west, south, east, north]: Box) => Math.max(east - west, north - south);
  const boxes = cells.map(({ coverage }) => coverage.box);
  const largest = boxes.reduce((most, box) => (sideOf(box) > sideOf(most) ? box : most));
  const reach = 4 * sideOf(largest);
  const [west, south, east, north] = largest;
  const around: Box = [west - reach, south - reach, east + reach, north + reach];
  return cells.filter(({ coverage }) => boxesTouch(coverage.box, around));
}

function boundsOf(cells: readonly ChartedCell[]): Box {
  const edge = (side: 0 | 1 | 2 | 3, pick: (...values: number[]) => number) =>
    pick(...cells.map(({ coverage }) => coverage.box[side]));
  return [edge(0, Math.min), edge(1, Math.min), edge(2, Math.max), edge(3, Math.max)];
}
