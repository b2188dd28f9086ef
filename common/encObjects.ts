import type { RankedCell } from './cellOrder';

/** Meaning of a coded chart value in both languages. */
export type Words = readonly [english: string, french: string];

/** Path of the host that returns the `ChartObjects` of a converted chart. The URL-encoded chart id follows. */
export const ENC_OBJECTS_PATH = '/enc-objects/';

/** The marks, dangers, regulated areas and harbour installations in the cells of a converted chart. */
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
  /** The area that the cell has data for: the coordinates of a GeoJSON MultiPolygon. */
  coverage: [number, number][][][];
}

interface ChartObject {
  /** Agency, FIDN and FIDS of S-57: the same object has the same id in every cell. */
  id: string;
  /** The name of the cell that it comes from. */
  cell: string;
  /** Position of a point object; for a line or an area some point on it. */
  lat: number;
  lon: number;
  name?: string;
  /** Free text from the cell, mostly in English. */
  info?: string;
}

/** Coded as in S-57; lists of codes are separated by commas. */
export interface LightCodes {
  litchr?: number;
  colour?: string;
  /** Signal group: "(2)" for two flashes. */
  siggrp?: string;
  /** Period in seconds. */
  sigper?: number;
  /** Nominal range in nautical miles. */
  valnmr?: number;
  /** Limits of the sector in which it is visible: bearings from seaward, in degrees. */
  sectr1?: number;
  sectr2?: number;
  /** Visibility: a sector may be faint or obscured. */
  litvis?: string;
  /** Exhibition condition: lit only by day, or in fog. */
  exclit?: number;
  /** For example extinguished. */
  status?: string;
}

export type SeamarkType =
  | `buoy_${'lateral' | 'cardinal' | 'isolated' | 'safewater' | 'special'}`
  | `beacon_${'lateral' | 'cardinal' | 'isolated' | 'safewater' | 'special'}`
  | 'light'
  | 'landmark';

export interface SeamarkRecord extends ChartObject, LightCodes {
  type: SeamarkType;
  /** S-57 codes: the kind of lateral and cardinal mark, the shape of a buoy and a beacon, the colour pattern. */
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
  /** Depth over it in metres; negative when it dries. */
  depth?: number;
  /** How reliable the depth is: "doubtful sounding". */
  depthQuality?: Words;
  /** Position accuracy in metres. */
  posAccuracy?: number;
  /** What kind of wreck or obstruction it is: "dangerous". */
  type_obj?: Words;
  /** Its water level effect and condition, such as "covers and uncovers". */
  description?: Words;
}

/** Geometry in GeoJSON order: longitude first. A polygon has its outline first, then its holes. */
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
  /** When it applies: "--0615 → --0915" every year, "20240615 → 20240915" in one year only. */
  season?: string;
}

export interface ChartedRules {
  restrictions?: Words[];
  traffic?: Words;
  /** Orientation of the area, such as the direction of a traffic lane, in degrees true. */
  orient?: number;
  /** Minimum depth in the area, in metres. */
  depth?: number;
}

export interface HarbourServices {
  pilotDistrict?: string;
  /** VHF channel. */
  comChannel?: string;
}

export type RegulatedAreaRecord = ChartFeature & ChartShape & ChartedRules;
export type PortFeatureRecord = ChartFeature & ChartShape & HarbourServices;
