import { Anchor, MapPin, Sailboat, Ship, TriangleAlert, Waves } from 'lucide-react';
import type { PlaceKind } from '../../core/map/places/place';
import { poiTypes } from '../harbourTexts';
import type { PoiType } from './seaSeekPoi';

/** Label, colour and icon of each type of place, for the chart and the lists. */
export const POI_KINDS = {
  port: { label: poiTypes.port, colour: '#fb923c', icon: Ship },
  marina: { label: poiTypes.marina, colour: '#60a5fa', icon: Sailboat },
  anchorage: { label: poiTypes.anchorage, colour: '#4ade80', icon: Anchor },
  diving: { label: poiTypes.diving, colour: '#c084fc', icon: Waves },
  danger: { label: poiTypes.danger, colour: '#f87171', icon: TriangleAlert },
  poi: { label: poiTypes.poi, colour: '#94a3b8', icon: MapPin },
} satisfies Record<PoiType, PlaceKind>;
