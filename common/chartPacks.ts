import type { FaultReport } from './fault';
import type { MountedChart } from './mbtiles';

/** Progress of a chart's download, in bytes. `total` is null when the publisher's server doesn't send it. */
export interface ChartPackProgress {
  id: string;
  received: number;
  total: number | null;
}

/** Result of a download: the chart as the tile server has mounted it, or null when the user has cancelled. */
export type ChartPackDownload = MountedChart | { fault: FaultReport } | null;
