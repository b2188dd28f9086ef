import type { Sign } from '../../core/map/places/KindSign';
import { createKindFilter } from '../../core/map/places/kindFilter';
import type { PlaceKind } from '../../core/map/places/place';
import { Anchor, PilotHouse, Rescue, Ring, SmallCraft } from '../pictograms';
import { portsLegend as texts } from './objectTexts';

const kind = (
  code: Exclude<keyof typeof texts, 'title'>,
  colour: string,
  sign: Sign,
  icon = Ring,
): PlaceKind & { sign: Sign } => ({
  label: texts[code],
  colour,
  sign,
  icon,
  isPicture: true,
  iconOnlyAtPoints: true,
  fillOpacity: 0.12,
});

/** How harbour features are drawn, by their class in S-57. In the order of the legend. */
export const PORT_KINDS = {
  HRBARE: kind('HRBARE', '#3b82f6', 'square'), // harbour area
  HRBFAC: kind('HRBFAC', '#6366f1', 'circle', Anchor), // harbour facility
  BERTHS: kind('BERTHS', '#8b5cf6', 'circle'),
  PILBOP: kind('PILBOP', '#f59e0b', 'circle', PilotHouse), // pilot boarding place
  RSCSTA: kind('RSCSTA', '#ef4444', 'circle', Rescue), // rescue station
  SMCFAC: kind('SMCFAC', '#14b8a6', 'circle', SmallCraft), // small craft facility
  CRANES: kind('CRANES', '#f97316', 'circle'),
  BUISGL: kind('BUISGL', '#6b7280', 'circle'), // port building
  CHKPNT: kind('CHKPNT', '#ec4899', 'circle'), // checkpoint
  FLODOC: kind('FLODOC', '#0ea5e9', 'square'), // floating dock
  GRIDRN: kind('GRIDRN', '#84cc16', 'square'), // gridiron, on which boats dry out
  HULKES: kind('HULKES', '#a3a3a3', 'square'),
  OILBAR: kind('OILBAR', '#eab308', 'dashed'), // oil barrier
};

export const usePortFacilityFilter = createKindFilter(Object.keys(PORT_KINDS));
