import type { FaultReport, Words } from './fault';

/** Progress of the conversion of electronic chart cells (ENC) to a chart of the tile server. */
export interface EncProgress {
  catalogId: string;
  /** "older" when some cells are older than in the chart to be replaced: the conversion then waits for the user's consent. */
  state: 'downloading' | 'extracting' | 'converting' | 'older' | 'done' | 'error';
  message: Words;
  /** Why the conversion has failed. */
  fault?: FaultReport;
  cellCurrent?: number;
  cellTotal?: number;
  outputPath?: string;
  chartId?: string;
  /** Cells that are older than in the replaced chart. After the conversion that chart can be restored. */
  olderCells?: string[];
}

export interface ConvertedEncChart {
  /** Id of the chart pack that it was converted from, and of the chart on the tile server. */
  id: string;
  name: string;
  sizeMb: number;
  /** Epoch milliseconds. A new time under the same id means that cached tiles and objects are stale. */
  convertedAt: number;
  /** Initial view: west, south, east, north. */
  view?: [number, number, number, number];
  /** Each with the day of its latest update, "2024-04-16". Empty when the chart has no list of them. */
  cells: { name: string; date: string }[];
  /** Cells that are missing because they could not be read. For a damaged update it holds the file's name, "US5MIACB.002". */
  unread: string[];
  /** Converted by an earlier version, which left out firing areas, cautions and some other regulated areas. */
  lacksRules: boolean;
}

export type EncConversion = { chartId: string; path: string } | { fault: FaultReport };
