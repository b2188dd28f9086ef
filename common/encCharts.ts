/** How a conversion of chart cells is getting on. */
export interface EncProgress {
  catalogId: string;
  /** "older" when cells would grow older than in the chart that it replaces: it then waits for the sailor's word. */
  state: 'downloading' | 'extracting' | 'converting' | 'older' | 'done' | 'error';
  message: string;
  cellCurrent?: number;
  cellTotal?: number;
  outputPath?: string;
  chartId?: string;
  /** The cells that would grow older, or have: then the replaced chart can be had back. */
  olderCells?: string[];
}

export interface ConvertedEncChart {
  /** The id of the pack that it was made of, and of the chart on the tile server. */
  id: string;
  name: string;
  sizeMb: number;
  /** When it was made, in ms: another time means another chart under the same id. */
  convertedAt: number;
  /** What to show of it first: west, south, east, north. */
  view?: [number, number, number, number];
  /** Each with the day of its latest update, "2024-04-16". None where the chart doesn't tell. */
  cells: { name: string; date: string }[];
  /** Cells that could not be read, and so are missing in it. An update's name, "US5MIACB.002", stands for its cell. */
  unread: string[];
  /** Made before firing areas, cautions and some other areas with rules were taken from the cells. */
  lacksRules: boolean;
}

export type EncConversion = { chartId: string; path: string } | { error: string };

/** Why a conversion has failed whatever is in the cells, as it tells it. */
export const CHART_HELD = 'Another program has the chart’s file open';
/** The earlier chart has them whole, and stays. Their names follow. */
export const CELLS_DAMAGED = 'Damaged cells';
export const NO_CELLS = 'No .000 files found in ZIP';
/** The status follows. */
export const PUBLISHER_FAILS = 'The publisher answers with an error';
export const GDAL_MISSING = 'GDAL is missing';
export const GDAL_WITHOUT_DATA = 'GDAL doesn’t find its own data (s57objectclasses.csv)';
