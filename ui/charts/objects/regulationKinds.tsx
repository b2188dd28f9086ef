import type { Sign } from '../../core/map/places/KindSign';
import { createKindFilter } from '../../core/map/places/kindFilter';
import type { PlaceKind } from '../../core/map/places/place';
import { Anchor, Crosshair, Dot, Ring } from '../pictograms';
import { regLegend as texts } from './objectTexts';

type Kind = PlaceKind & { sign?: Sign };

const kind = (
  code: Exclude<keyof typeof texts, 'title'>,
  colour: string,
  more: Partial<Kind> = {},
): Kind => ({
  label: texts[code],
  colour,
  icon: Ring,
  isPicture: true,
  iconOnlyAtPoints: true,
  ...more,
});

/** How regulated areas are drawn, by their class in S-57. In the order of the legend. */
export const REGULATION_KINDS = {
  RESARE: kind('RESARE', '#ef4444', { fillOpacity: 0.15 }), // restricted area
  ACHARE: kind('ACHARE', '#3b82f6', { fillOpacity: 0.12, icon: Anchor }), // anchorage
  ACHBRT: kind('ACHBRT', '#60a5fa', { fillOpacity: 0.12, icon: Anchor }), // anchor berth
  FAIRWY: kind('FAIRWY', '#a78bfa'), // fairway
  CBLARE: kind('CBLARE', '#f59e0b', { fillOpacity: 0.12 }), // cable area
  PIPARE: kind('PIPARE', '#f97316', { fillOpacity: 0.12 }), // pipeline area
  DMPGRD: kind('DMPGRD', '#84cc16'), // dumping ground
  MARCUL: kind('MARCUL', '#22c55e', { fillOpacity: 0.12 }), // marine farm
  RECTRC: kind('RECTRC', '#f59e0b', { sign: 'line' }), // recommended track
  NAVLNE: kind('NAVLNE', '#94a3b8', { sign: 'dashed', dash: [6, 4] }), // navigation line
  CGUSTA: kind('CGUSTA', '#f43f5e', { sign: 'circle', icon: Crosshair }), // coastguard station
  SPLARE: kind('SPLARE', '#14b8a6'), // seaplane landing area
  LOCMAG: kind('LOCMAG', '#e879f9'), // local magnetic anomaly
  ADMARE: kind('ADMARE', '#6b7280'), // administration area
  ICEARE: kind('ICEARE', '#93c5fd'), // ice area
  CTSARE: kind('CTSARE', '#06b6d4'), // cargo transhipment area
  MIPARE: kind('MIPARE', '#dc2626', { fillOpacity: 0.12 }), // military practice area
  CTNARE: kind('CTNARE', '#d946ef'), // caution area
  DISMAR: kind('DISMAR', '#64748b', { sign: 'circle', icon: Dot }), // distance mark
};

export const useRegulationAreaFilter = createKindFilter(Object.keys(REGULATION_KINDS));
