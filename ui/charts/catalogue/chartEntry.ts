import type { ServiceId } from '../../../common/services';
import type { Text } from '../../core/i18n/texts';
import { service } from '../../core/net/services';

/** A chart, or a pack of them, that its publisher gives away or sells. */
export interface ChartCatalogEntry {
  id: string;
  /** In its publisher's language. */
  name: string;
  nameEn: string;
  nameFr: string;
  source: ChartProviderId;
  regionEn: string;
  regionFr: string;
  description: string;
  descriptionFr: string;
  /** Of the file, when the program can fetch it; else of what a browser opens. Empty when that isn't known. */
  url: string;
  sizeMb?: number;
  /** The waters that it covers, roughly: west, south, east, north in degrees. */
  bounds?: readonly [number, number, number, number];
  /** More words to find it by. */
  tags: readonly string[];
  downloadMode: 'direct' | 'external';
  license?: 'free' | 'paid';
  /** Without one it is a pack of map tiles. */
  format?: 'enc' | 'bsb';
}

const community = service('communityCharts').name;
const inParentheses = community && ` (${community})`;

/** `page` is where each says itself what it has. */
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
