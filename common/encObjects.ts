import type { RankedCell } from './cellOrder';

/** Words for the sailor in both languages: what a coded value of a chart means. */
export type Words = readonly [english: string, french: string];

/** Where the host gives the objects of a converted chart: its id follows, encoded. */
export const ENC_OBJECTS_PATH = '/enc-objects/';

/** What the cells of a converted chart say of marks, dangers, rules and harbours. */
export interface ChartObjects {
  cells: ChartCell[];
  seamarks: SeamarkRecord[];
  wrecks: WreckRecord[];
  regulatedAreas: RegulatedAreaRecord[];
  portFeatures: PortFeatureRecord[];
}

export interface ChartCell extends RankedCell {
  /** The two letters of the hydrographic office: "US" is NOAA, "FR" is SHOM. */
  agency: string;
  /** Where the cell knows the sea: the coordinates of a GeoJSON MultiPolygon. */
  coverage: [number, number][][][];
}

interface ChartObject {
  /** Agency, FIDN and FIDS: the same object has the same id in every cell. */
  id: string;
  /** The name of the cell that it comes from. */
  cell: string;
  /** The place of a point; of lines and areas a point on them. */
  lat: number;
  lon: number;
  name?: string;
  /** What the cell says in words of its own, mostly English. */
  info?: string;
}

/** Coded as in S-57; lists of codes are separated by commas. */
export interface LightCodes {
  litchr?: number;
  colour?: string;
  /** "(2)". */
  siggrp?: string;
  /** Seconds. */
  sigper?: number;
  /** Nautical miles. */
  valnmr?: number;
  /** The sector in which it shows, in degrees as seen from the sea. */
  sectr1?: number;
  sectr2?: number;
  /** How well it shows: a sector may be obscured. */
  litvis?: string;
  /** When it shows: only by day, or in fog. */
  exclit?: number;
  /** It may be extinguished. */
  status?: string;
}

export type SeamarkType =
  | `buoy_${'lateral' | 'cardinal' | 'isolated' | 'safewater' | 'special'}`
  | `beacon_${'lateral' | 'cardinal' | 'isolated' | 'safewater' | 'special'}`
  | 'light'
  | 'landmark';

export interface SeamarkRecord extends ChartObject, LightCodes {
  type: SeamarkType;
  catlam?: number;
  catcam?: number;
  boyshp?: number;
  bcnshp?: number;
  colpat?: string;
  /** Metres. */
  height?: number;
  /** What kind of special mark or landmark it is. */
  category?: Words;
  /** The light that a buoy, beacon or landmark carries. */
  light?: LightCodes;
}

export interface WreckRecord extends ChartObject {
  type: 'wreck' | 'obstruction' | 'rock';
  /** Metres over it; negative when it dries. */
  depth?: number;
  depthQuality?: Words;
  /** Metres. */
  posAccuracy?: number;
  type_obj?: Words;
  /** How it lies in the water, and in what state. */
  description?: Words;
}

/** A place, a line or an area, as GeoJSON has them: longitude first; an area's outline first, then its holes. */
export type ChartShape =
  | { geom: 'point' }
  | { geom: 'line'; coords: [number, number][] }
  | { geom: 'polygon'; coords: [number, number][][] };

interface ChartFeature extends ChartObject {
  /** The object class, "RESARE". */
  s57: string;
  labelFr: string;
  labelEn: string;
  category?: Words;
  /** "--0615 → --0915" each year, "20240615 → 20240915" once. */
  season?: string;
}

export interface ChartedRules {
  restrictions?: Words[];
  traffic?: Words;
  /** Degrees. */
  orient?: number;
  /** Metres. */
  depth?: number;
}

export interface HarbourServices {
  pilotDistrict?: string;
  comChannel?: string;
}

export type RegulatedAreaRecord = ChartFeature & ChartShape & ChartedRules;
export type PortFeatureRecord = ChartFeature & ChartShape & HarbourServices;
