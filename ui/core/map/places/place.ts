import type { ComponentType } from 'react';
import type { LatLng, LatLngPair } from '../../../../common/sphere';
import type { Text, TextLookup } from '../../i18n/texts';
import type { Shape } from './outline';

/** A place as `PlacesLayer` draws it. The records of the features have more fields. */
export interface Place extends LatLng {
  /** Stays the same when the place's record is updated. */
  id: string;
  name: string;
  /** Key in the layer's table of kinds. */
  kind: string;
  /** Importance, 0 if absent: the highest are drawn on top, and remain if there are too many places. */
  rank?: number;
  /** Never becomes part of a cluster, and can't be added to a route. */
  isDanger?: boolean;
  /** A place of the sailor's own. It is always drawn, at every zoom and however many there are. */
  isOwn?: boolean;
  line?: readonly LatLngPair[];
  /** The outline of an area, followed by its holes or further outlines. */
  area?: readonly (readonly LatLngPair[])[];
  /** Replaces `line` and `area` if a worker has projected them, because thousands of long ones would block the page. */
  shape?: Shape;
}

/** How the places of one kind look, on the chart and in its legend. */
export interface PlaceKind {
  label: Text;
  colour: string;
  /** Drawn at the position. Without one, a place with a line or area has no mark. */
  icon?: ComponentType<{ size?: number | string }>;
  /** Places with a line or area have no icon. */
  iconOnlyAtPoints?: boolean;
  /** The icon has its own colours, and no disc behind it. */
  isPicture?: boolean;
  /** Opacity of areas, from 0 to 1. */
  fillOpacity?: number;
  /** Lengths of the dashes and gaps of lines and outlines, in pixels. */
  dash?: readonly number[];
}

export type PlaceKinds = Readonly<Record<string, PlaceKind>>;

/** How a layer of places looks. Define it outside the component, so that it stays the same object. */
export interface PlaceTable<T> {
  /** A name for all places of the layer: "Harbours". */
  title: Text;
  kinds: PlaceKinds;
  /** At a lower zoom only the sailor's own places are drawn, and a hint is shown. */
  minZoom?: number;
  /** Maximum number of places to draw, 2000 if absent. A hint is shown when there are more. */
  atMost?: (zoom: number) => number;
  /** Size of the marks, 30 if absent. */
  sizePx?: (zoom: number) => number;
  /** Whether places close together are drawn as one cluster. */
  clusters?: boolean;
  /** Written beside the mark if there is room. */
  label?: (place: T, t: TextLookup) => string | null;
  /** Whether the popup of a mark includes the rules that apply there. */
  showsRules?: boolean;
  /** Sort key of areas that overlap: in tooltip and popup the one with the lowest number is first. */
  overlapOrder?: (place: T) => number;
  /** Lines of the tooltip below the name. */
  facts?: (place: T, t: TextLookup) => readonly string[];
}

export const UNKNOWN_COLOUR = '#94a3b8';
