import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { ChartFolderScanResult } from '../../../common/mbtiles';
import { sizeOf, type TileServerManager } from './tileServerManager';

const MAX_DEPTH = 8;

/** Adds every chart in the folder and below it to the tile server. The files stay where they are. */
export async function linkChartsIn(root: string, server: TileServerManager): Promise<ChartFolderScanResult> {
  await server.start();
  const files = await chartFiles(root);
  const result = { charts: [], refused: [], root, scanned: files.length } as Required<
    Omit<ChartFolderScanResult, 'canceled'>
  >;
  for (const filePath of files) {
    const { chart, reason } = server.tryMount(filePath);
    if (chart) result.charts.push({ chart, sizeBytes: await sizeOf(filePath) });
    else result.refused.push({ filePath, reason });
  }
  return result;
}

/** The chart files in a folder and below it. Symbolic links are skipped, because they can form a loop. */
async function chartFiles(folder: string, depth = 0): Promise<string[]> {
  if (depth > MAX_DEPTH) return [];
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => []);
  const paths: string[] = [];
  for (const entry of entries) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) paths.push(...(await chartFiles(path, depth + 1)));
    else if (entry.isFile() && /\.mbtiles$/i.test(entry.name)) paths.push(path);
  }
  return paths;
}
