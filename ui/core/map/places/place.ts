import type { ComponentType } from 'react';
import type { LatLng, LatLngPair } from '../../../../common/sphere';
import type { Text, TextLookup } from '../../i18n/texts';
import type { Shape } from './outline';

/** What the chart needs to know of a place. A feature's own records have these fields and more. */
export interface Place extends LatLng {
  /** Stays the same when the record comes anew. */
  id: string;
  name: string;
  /** Its row in the layer's table of kinds. */
  kind: string;
  /** Higher ones are drawn over lower ones, and stay when there are too many. 0 without one. */
  rank?: number;
  /** Stands alone, whatever is near, and never becomes part of a route. */
  isDanger?: boolean;
  /** The sailor's own: always drawn, however many there are and from however far. */
  isOwn?: boolean;
  line?: readonly LatLngPair[];
  /** Its outlines, and the holes in them. */
  area?: readonly (readonly LatLngPair[])[];
  /** In place of line and area, when a worker has prepared them: thousands of long ones would hold up the page. */
  shape?: Shape;
}

/** How the places of one kind look, on the chart and in its legend. */
export interface PlaceKind {
  label: Text;
  colour: string;
  /** Drawn at the place. Without one there is only its line or area. */
  icon?: ComponentType<{ size?: number | string }>;
  /** Its lines and areas stand without the icon. */
  iconOnlyAtPoints?: boolean;
  /** The icon is a whole picture, with colours of its own, and gets no disc behind it. */
  isPicture?: boolean;
  /** Of its areas, from 0 to 1. */
  fillOpacity?: number;
  /** Pixels drawn and left out, of its lines and outlines. */
  dash?: readonly number[];
}

export type PlaceKinds = Readonly<Record<string, PlaceKind>>;

/** How a layer of places looks. It is written once, outside the view. */
export interface PlaceTable<T> {
  /** What the places are: "Harbours". */
  title: Text;
  kinds: PlaceKinds;
  /** Farther out only the sailor's own places are drawn, and the chart says so. */
  minZoom?: number;
  /** How many are drawn at most, 2,000 without it; the chart says when there are more. */
  atMost?: (zoom: number) => number;
  /** Of the marks; 30 without it. */
  sizePx?: (zoom: number) => number;
  /** Places that lie close together are drawn as one. */
  clusters?: boolean;
  /** Written beside a mark where there is room. */
  label?: (place: T, t: TextLookup) => string | null;
  /** The popup of a mark also tells the rules that hold there. */
  tellsRules?: boolean;
  /** Which of several areas at one place is told first: the lowest. */
  rank?: (place: T) => number;
  /** Lines below the name when the pointer comes to a place. */
  facts?: (place: T, t: TextLookup) => readonly string[];
}

export const UNKNOWN_COLOUR = '#94a3b8';
