import type { ServiceId } from '../../../common/services';
import type { Text } from '../../core/i18n/texts';
import { service } from '../../core/net/services';

/** An entry of the chart catalogue: a chart, or a pack of them, from a publisher. */
export interface ChartCatalogEntry {
  id: string;
  /** In the publisher's language. */
  name: string;
  nameEn: string;
  nameFr: string;
  source: ChartProviderId;
  regionEn: string;
  regionFr: string;
  description: string;
  descriptionFr: string;
  /** The address that the program downloads, or that it opens in the browser: see `downloadMode`. Empty if unknown. */
  url: string;
  sizeMb?: number;
  /** Approximate bounds: west, south, east, north in degrees. */
  bounds?: readonly [number, number, number, number];
  /** Additional search words. */
  tags: readonly string[];
  /** "direct" if the program can download the file itself, "external" if the sailor has to do it with the browser. */
  downloadMode: 'direct' | 'external';
  license?: 'free' | 'paid';
  /** "enc" for S-57 cells, "bsb" for raster charts in the BSB format. Absent for MBTiles. */
  format?: 'enc' | 'bsb';
}

const community = service('communityCharts').name;
const inParentheses = community && ` (${community})`;

/** The publishers. `page` is the service id of their own list of charts. */
export const CHART_PROVIDERS = {
  noaa: { label: ['NOAA', 'NOAA'], color: '#60a5fa', page: 'noaaCharts' },
  chartlocker: { label: ['Chart Locker', 'Chart Locker'], color: '#34d399', page: 'chartLocker' },
  openseamap: { label: ['OpenSeaMap', 'OpenSeaMap'], color: '#22d3ee', page: 'openSeaMap' },
  linz: { label: ['LINZ (New Zealand)', 'LINZ (Nouvelle-Zélande)'], color: '#2dd4bf', page: 'linzCharts' },
  ukho: { label: ['UKHO Admiralty', 'UKHO Amirauté'], color: '#fbbf24', page: 'ukhoCharts' },
  ahs: { label: ['AHS (Australia)', 'AHS (Australie)'], color: '#facc15', page: 'ahsCharts' },
  bsh: { label: ['BSH (Germany)', 'BSH (Allemagne)'], color: '#fb923c', page: 'bshCharts' },
  'noaa-enc': { label: ['NOAA ENC (S-57)', 'NOAA ENC (S-57)'], color: '#38bdf8', page: 'noaaCharts' },
  elwis: {
    label: ['ELWIS (Germany Inland)', 'ELWIS (Allemagne fluvial)'],
    color: '#a3e635',
    page: 'elwisCharts',
  },
  community: {
    label: [`Community Charts${inParentheses}`, `Cartes communautaires${inParentheses}`],
    color: '#f472b6',
    page: 'communityCharts',
  },
} as const satisfies Readonly<Record<string, { label: Text; color: string; page: ServiceId }>>;

export type ChartProviderId = keyof typeof CHART_PROVIDERS;
