import { createKindFilter } from '../../core/map/places/kindFilter';
import type { PlaceKind } from '../../core/map/places/place';
import { Rule } from '../pictograms';
import { PING_REGULATION_ACTIVITIES, type RegulationActivity } from './regulationZone';
import { pingRegLegend as texts } from './texts';

const kind = (activity: RegulationActivity, colour: string, fillOpacity = 0.12): PlaceKind => ({
  label: texts[activity],
  colour,
  fillOpacity,
  icon: Rule,
  isPicture: true,
  iconOnlyAtPoints: true,
});

/** How regulated zones are drawn, by activity. In the order of the legend. */
export const ACTIVITY_KINDS: Readonly<Record<RegulationActivity, PlaceKind>> = {
  ANCHORING: kind('ANCHORING', '#3b82f6', 0.15),
  DIVING: kind('DIVING', '#06b6d4'),
  FISHING: kind('FISHING', '#22c55e'),
  NAVIGATION: kind('NAVIGATION', '#ef4444', 0.18),
  WATER_SPORTS: kind('WATER_SPORTS', '#f59e0b'),
  PILOTAGE: kind('PILOTAGE', '#a855f7'),
  OTHER: kind('OTHER', '#6b7280', 0.1),
};

/** The activities whose zones are shown. PING is the French service that the regulations come from. */
export const usePingRegulationFilter = createKindFilter(PING_REGULATION_ACTIVITIES);
