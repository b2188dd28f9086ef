import { type Box, boxContains, type LatLng } from '../../../common/sphere';
import { defineTexts, type Text } from '../../core/i18n/texts';

const regions = defineTexts({
  med: ['Mediterranean', 'Méditerranée'],
  'atlantic-ne': ['Atlantic NE', 'Atlantique NE'],
  'northern-europe': ['Northern Europe', 'Europe du Nord'],
  'us-east': ['US East Coast', 'Côte Est US'],
  caribbean: ['Caribbean', 'Caraïbes'],
  'red-sea': ['Red Sea', 'Mer Rouge'],
  indian: ['Indian Ocean', 'Océan Indien'],
  'se-asia': ['SE Asia', 'Asie du SE'],
  pacific: ['Pacific', 'Pacifique'],
  other: ['Other', 'Autres'],
});

const box = (south: number, north: number, west: number, east: number): Box => ({ south, north, west, east });

/**
 * Regions by which the list of community points (ActiveCaptain) is filtered. The boxes overlap: a point belongs to the first
 * one that contains it.
 */
export const AC_REGION_BOXES: readonly { id: string; label: Text; box: Box }[] = [
  { id: 'med', label: regions.med, box: box(30, 47, -6, 37) },
  { id: 'atlantic-ne', label: regions['atlantic-ne'], box: box(25, 47, -35, -6) },
  { id: 'northern-europe', label: regions['northern-europe'], box: box(47, 72, -12, 35) },
  { id: 'us-east', label: regions['us-east'], box: box(25, 50, -100, -58) },
  { id: 'caribbean', label: regions.caribbean, box: box(5, 27, -100, -58) },
  { id: 'red-sea', label: regions['red-sea'], box: box(10, 32, 32, 50) },
  { id: 'indian', label: regions.indian, box: box(-35, 15, 38, 100) },
  { id: 'se-asia', label: regions['se-asia'], box: box(-10, 25, 95, 145) },
  { id: 'pacific', label: regions.pacific, box: box(-50, 15, 145, 275) },
  { id: 'other', label: regions.other, box: box(-90, 90, -180, 180) },
];

/** Returns the id of the region that a community point lies in. */
export const acRegionOf = ({ lat, lng }: LatLng): string =>
  AC_REGION_BOXES.find((region) => boxContains(region.box, lat, lng))?.id ?? 'other';
