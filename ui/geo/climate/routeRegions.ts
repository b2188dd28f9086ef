import type { Text } from '../../core/i18n/texts';

/** A region of the passage catalogue. */
export interface RouteRegion {
  label: Text;
  color: string;
  /** What the ids of its passages begin with. */
  prefixes: readonly string[];
}

/** In the order in which the catalogue offers them as filters. */
export const ROUTE_REGIONS = {
  'north-atlantic': { label: ['N. Atlantic', 'Atlantique N.'], color: '#3b82f6', prefixes: ['AN'] },
  'south-atlantic': { label: ['S. Atlantic', 'Atlantique S.'], color: '#14b8a6', prefixes: ['AS'] },
  'north-pacific': { label: ['N. Pacific', 'Pacifique N.'], color: '#22c55e', prefixes: ['PN'] },
  'south-pacific': { label: ['S. Pacific', 'Pacifique S.'], color: '#10b981', prefixes: ['PS'] },
  'indian-ocean': { label: ['Indian Ocean', 'Océan Indien'], color: '#f97316', prefixes: ['IN', 'IS'] },
  mediterranean: { label: ['Mediterranean', 'Méditerranée'], color: '#a855f7', prefixes: ['ME'] },
} satisfies Record<string, RouteRegion>;

export type RouteRegionId = keyof typeof ROUTE_REGIONS;
