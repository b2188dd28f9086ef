/** The S-57 object classes that are drawn, with the first zoom at which each appears. `encNames.ts` has their names. */
const DRAWN_FROM: Readonly<Record<string, number>> = {
  LNDARE: 4,
  COALNE: 4,
  DEPARE: 4,
  UNSARE: 4, // unsurveyed: if it weren't drawn, it would look like deep water
  TSSLPT: 6,
  RESARE: 8,
  DEPCNT: 8,
  NAVLNE: 8,
  LIGHTS: 8,
  WRECKS: 8,
  OBSTRN: 8,
  OFSPLF: 8,
  DRGARE: 10,
  ACHARE: 10,
  CTNARE: 10,
  DMPGRD: 10,
  BRIDGE: 10,
  CBLOHD: 10,
  PIPOHD: 10,
  CONVYR: 10,
  SOUNDG: 10,
  BOYLAT: 10,
  BOYCAR: 10,
  BOYISD: 10,
  BOYSAW: 10,
  BOYSPP: 10,
  BOYINB: 10,
  BOYWTW: 10, // buoy of an inland waterway
  LITFLT: 10,
  LITVES: 10,
  BCNLAT: 10,
  BCNCAR: 10,
  BCNISD: 10,
  BCNSAW: 10,
  BCNSPP: 10,
  BCNWTW: 10,
  UWTROC: 10,
  PILPNT: 11,
  PYLONS: 11,
  FSHFAC: 11,
  MARCUL: 11,
  SLCONS: 11,
  PONTON: 11,
  HULKES: 11,
  FLODOC: 11,
  LOGPON: 11,
  OILBAR: 11,
  GRIDRN: 11,
  CAUSWY: 11,
  DAMCON: 11,
  DYKCON: 11,
  GATCON: 11,
  FOGSIG: 11,
  MORFAC: 13,
};

export const ENC_CLASSES: ReadonlySet<string> = new Set(Object.keys(DRAWN_FROM));

/** Object classes that a mast can hit. */
export const OVERHEAD: ReadonlySet<string> = new Set(['BRIDGE', 'CBLOHD', 'PIPOHD', 'CONVYR']);

/** Nominal range from which a light counts as a major one, drawn at lower zooms. */
const MAJOR_LIGHT_NM = 10;

export const isMajorLight = (rangeNm: number | null) => (rangeNm ?? 0) >= MAJOR_LIGHT_NM;

/** The first zoom at which an object of this class is drawn; infinite if it never is. */
export function drawnFromZoom(s57: string, lightRangeNm: number | null = null): number {
  if (s57 === 'LIGHTS' && !isMajorLight(lightRangeNm)) return 11;
  return DRAWN_FROM[s57] ?? Number.POSITIVE_INFINITY;
}

/** Name of the layer of a vector tile that holds the chart's objects. */
export const ENC_LAYER = 'enc';

/**
 * Property of an area that is cut at its cell's edge. Its outline comes as separate lines, without the cut: see
 * `outlineWithoutSeams`.
 */
export const HAS_SEAM = '_seam';

/** Rendering limit for a single tile. */
export const ENC_MAX_FEATURES_PER_TILE = 2000;
