import type { MountedChart } from './mbtiles';

/** How the download of a chart is getting on; `total` is null while the publisher doesn't tell it. */
export interface ChartPackProgress {
  id: string;
  received: number;
  total: number | null;
}

/** How a download tells that its publisher has the file no longer, or under another name. */
export const FILE_GONE = 'The publisher no longer has this file';

/** The chart, linked where it lies; null when the sailor has cancelled it. */
export type ChartPackDownload = MountedChart | { error: string } | null;
