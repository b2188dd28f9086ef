/*
 * Names the regions in English and French and gives each a colour. The names stand alone in
 * `destRegions`, so code that needs only them can do without the colours. The region ids are
 * derived from its keys, and the table of colours is typed by those ids, so the two can't drift
 * apart unnoticed.
 */
import { defineTexts, type Text } from '../core/i18n/texts';

/** Names of the regions by which countries are grouped. */
export const destRegions = defineTexts({
  mediterranean: ['Mediterranean & Black Sea', 'Méditerranée & Mer Noire'],
  'northern-europe': ['Northern Europe', 'Europe du Nord'],
  'western-europe-atlantic': ['W. Europe & Atlantic Islands', 'Europe de l’Ouest & Îles Atlantiques'],
  'west-africa-south-atlantic': ['W. Africa & S. Atlantic', 'Afrique de l’Ouest & Atlantique Sud'],
  caribbean: ['Caribbean', 'Caraïbes'],
  'north-central-america': ['N. & Central America', 'Amérique du Nord & Centrale'],
  'south-america': ['South America', 'Amérique du Sud'],
  'north-pacific': ['North Pacific Islands', 'Îles du Pacifique Nord'],
  'south-pacific': ['South Pacific', 'Pacifique Sud'],
  'southeast-east-asia': ['SE & East Asia', 'Asie du Sud-Est & de l’Est'],
  'north-indian-red-sea': ['N. Indian Ocean & Red Sea', 'Océan Indien Nord & Mer Rouge'],
  'south-indian': ['South Indian Ocean', 'Océan Indien Sud'],
});

/**
 * A region added to `destRegions` widens this type, and `DESTINATION_REGIONS` then doesn't compile
 * until it has an entry too.
 */
export type DestinationRegionId = keyof typeof destRegions;

interface DestinationRegion {
  label: Text;
  color: string;
}

/**
 * The id passed here must repeat the key of the entry. The compiler would accept another valid id,
 * and the region would then show the wrong name beside its colour.
 */
const region = (id: DestinationRegionId, color: string): DestinationRegion => ({
  label: destRegions[id],
  color,
});

/** Name and colour of each region, in the order in which lists show them. */
export const DESTINATION_REGIONS: Readonly<Record<DestinationRegionId, DestinationRegion>> = {
  mediterranean: region('mediterranean', '#a855f7'),
  'northern-europe': region('northern-europe', '#60a5fa'),
  'western-europe-atlantic': region('western-europe-atlantic', '#3b82f6'),
  'west-africa-south-atlantic': region('west-africa-south-atlantic', '#f59e0b'),
  caribbean: region('caribbean', '#06b6d4'),
  'north-central-america': region('north-central-america', '#22c55e'),
  'south-america': region('south-america', '#10b981'),
  'north-pacific': region('north-pacific', '#14b8a6'),
  'south-pacific': region('south-pacific', '#0ea5e9'),
  'southeast-east-asia': region('southeast-east-asia', '#f97316'),
  'north-indian-red-sea': region('north-indian-red-sea', '#ef4444'),
  'south-indian': region('south-indian', '#f472b6'),
};
