import type { LatLngPair } from '../../../common/sphere';
import { formatLetters } from '../../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../../core/i18n/language';
import { isNamedZone, type NamedZoneId, type OceanZone } from './oceanZones';
import { namedZones } from './texts';

export interface OceanZoneBounds {
  id: NamedZoneId;
  color: string;
  /** The corners of a rectangle. */
  polygon: LatLngPair[];
}

function outline(id: NamedZoneId, color: string, [lat1, lng1]: LatLngPair, [lat2, lng2]: LatLngPair) {
  const polygon: LatLngPair[] = [
    [lat1, lng1],
    [lat1, lng2],
    [lat2, lng2],
    [lat2, lng1],
  ];
  return { id, color, polygon };
}

/** The areas of the named sailing regions. */
export const OCEAN_ZONE_BOUNDS: OceanZoneBounds[] = [
  outline('azores-high', '#60a5fa', [32, -38], [44, -18]),
  outline('nat-trades', '#f59e0b', [8, -60], [25, -20]),
  outline('nat-westerlies', '#3b82f6', [35, -55], [55, -10]),
  outline('caribbean', '#06b6d4', [8, -85], [25, -58]),
  outline('sat-trades', '#f97316', [-5, -10], [-30, 30]),
  outline('cape-good-hope', '#ef4444', [-25, 10], [-40, 35]),
  outline('indian-ocean-trades', '#10b981', [-5, 45], [-30, 85]),
  outline('bay-of-bengal', '#8b5cf6', [5, 78], [22, 98]),
  outline('npac-trades', '#eab308', [8, -170], [28, -130]),
  outline('roaring-forties-pac', '#dc2626', [-35, -170], [-55, -130]),
  outline('spac-trades', '#14b8a6', [-5, -170], [-25, -130]),
  outline('mediterranean', '#a855f7', [30, -6], [46, 36]),
];

/** French names of the seas that the names of grid points begin with. */
export const OCEAN_NAME_PREFIXES_FR: Record<string, string> = {
  'N. Atlantic': 'Atlantique N.',
  'S. Atlantic': 'Atlantique S.',
  'N. Indian Ocean': 'Océan Indien N.',
  'S. Indian Ocean': 'Océan Indien S.',
  'N. Pacific': 'Pacifique N.',
  'S. Pacific': 'Pacifique S.',
  'Southern Ocean': 'Océan Austral',
  Mediterranean: 'Méditerranée',
  'Baltic Sea': 'Mer Baltique',
};

/** Translates the name of a point of the 10° grid, such as "N. Atlantic 40°N 30°W", into French. */
export function translateGridZoneName(name: string): string {
  const prefix = Object.keys(OCEAN_NAME_PREFIXES_FR).find((english) => name.startsWith(english));
  return prefix === undefined
    ? name
    : OCEAN_NAME_PREFIXES_FR[prefix] + formatLetters(name.slice(prefix.length), 'fr');
}

export function translateGridZoneDescription(description: string): string {
  return formatLetters(description, 'fr')
    .replace('Grid point', 'Point de grille')
    .replace('COADS climatology', 'climatologie COADS');
}

/** Returns the zone with its name and description in the given language. */
export function localizeZone(zone: OceanZone, language: ContentLanguage): OceanZone {
  if (language !== 'fr') return zone;
  if (isNamedZone(zone)) return { ...zone, name: namedZones[zone.id][1] };
  if (!zone.id.startsWith('grid-')) return zone;
  return {
    ...zone,
    name: translateGridZoneName(zone.name),
    description: zone.description && translateGridZoneDescription(zone.description),
  };
}

const localizers: Record<ContentLanguage, (zone: OceanZone) => OceanZone> = {
  en: (zone) => zone,
  fr: (zone) => localizeZone(zone, 'fr'),
};

/** Returns `localizeZone` for the current language. Memoised: effects can depend on it. */
export function useZoneLocalizer(): (zone: OceanZone) => OceanZone {
  return localizers[useContentLanguage()];
}
