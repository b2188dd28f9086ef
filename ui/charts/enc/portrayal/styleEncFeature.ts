import { drawnFromZoom, isMajorLight } from '../../../../common/encClasses';
import type { EncColorPalette, EncColour } from './palettes';
import * as symbols from './symbols';

/** How a chart object is drawn. */
export interface EncFeatureStyle {
  fillColor?: string;
  /** For areas of water and land: "safe" if all of the area has the safety depth, "none" on land. */
  water?: 'safe' | 'unsafe' | 'none';
  /** A transparent colour in place of a fill. Overlapping areas of the same wash are filled as one, without getting darker. */
  wash?: string;
  fillOpacity?: number;
  strokeColor?: string;
  strokeWidth?: number;
  strokeDash?: number[];
  /** An SVG document as a data URL. */
  iconSvg?: string;
  iconSize?: number;
  /** Whether an area has the icon too, in its middle. */
  hasIconInArea?: boolean;
  label?: string;
  labelColor?: string;
  labelSize?: number;
  isBold?: boolean;
  /** Depth of a sounding. Where labels would overlap, the shallowest is kept. */
  depthM?: number;
  minZoom: number;
  /** Drawing order: objects with a higher priority lie on top. */
  priority: number;
}

/** The sailor's depth limits in metres, which decide on the colours of the water. */
export interface EncDepths {
  safetyDepth: number;
  shallowDepth: number;
  deepDepth: number;
}

export type EncProperties = Readonly<Record<string, unknown>>;

/** Returns an attribute as a number. Of a JSON list, the first item counts. Null for anything else. */
export function readEncAttribute(properties: EncProperties, name: string): number | null {
  const value = properties[name];
  if (typeof value === 'number') return value;
  if (typeof value !== 'string' || value.trim() === '') return null;
  const number = Number(firstOf(value));
  return Number.isFinite(number) ? number : null;
}

function firstOf(text: string): unknown {
  if (!text.startsWith('[')) return text;
  try {
    return JSON.parse(text)[0];
  } catch {
    return Number.NaN;
  }
}

/** Returns an object's style, or null if it isn't drawn, for example because the zoom is too low. */
export function styleEncFeature(
  objectClass: string,
  properties: EncProperties,
  zoom: number,
  palette: EncColorPalette,
  depths: EncDepths,
): EncFeatureStyle | null {
  const style = STYLES[objectClass]?.({
    attribute: (name) => readEncAttribute(properties, name),
    palette,
    depths,
  });
  if (!style) return null;
  const minZoom = Math.max(
    style.minZoom ?? 0,
    drawnFromZoom(objectClass, readEncAttribute(properties, 'VALNMR')),
  );
  if (zoom < minZoom) return null;
  const size = relativeSizeAt(zoom);
  return {
    ...style,
    minZoom,
    ...(style.iconSize && { iconSize: Math.round(style.iconSize * size) }),
    ...(style.strokeWidth && { strokeWidth: style.strokeWidth * size }),
  };
}

/** Scale of symbols and lines. They are smaller at low zooms, where the marks of a channel are close together. */
const relativeSizeAt = (zoom: number) => Math.min(1, Math.max(0.55, 1 - (13 - zoom) * 0.2));

interface StyleContext {
  /** Returns an attribute of the object as a number, or null. */
  attribute(name: string): number | null;
  palette: EncColorPalette;
  depths: EncDepths;
}

type Style = (context: StyleContext) => (Omit<EncFeatureStyle, 'minZoom'> & { minZoom?: number }) | null;

const line = (strokeColor: string, strokeWidth: number, ...strokeDash: number[]) => ({
  strokeColor,
  strokeWidth,
  ...(strokeDash.length > 0 && { strokeDash }),
});

/** Structures along the shore: quays, dams, pontoons and the like. */
const shoreStructure: Style = ({ palette }) => ({
  fillColor: palette.CHBRN,
  fillOpacity: 0.5,
  ...line(palette.CHBRN, 2),
  priority: 9,
});

/** The styles by class in S-57. */
const STYLES: Readonly<Record<string, Style>> = {
  // Depth areas. Those that dry out are drawn above the others.
  DEPARE: (context) => ({
    ...waterOf(context),
    ...line(context.palette.CHGRF, 0.5),
    priority: (context.attribute('DRVAL1') ?? 0) < 0 ? 2.5 : 2,
  }),
  // Dredged areas, above DEPARE: a channel is deeper than the depth areas around it.
  DRGARE: (context) => ({ ...waterOf(context), ...line(context.palette.CHGRD, 1, 3, 3), priority: 3 }),
  // Unsurveyed, so it has to be drawn as the shallowest water.
  UNSARE: ({ palette }) => ({
    ...ground(palette, 'DEPVS', 'unsafe'),
    ...line(palette.CHGRD, 1, 2, 2),
    priority: 3,
  }),
  // Restricted areas.
  RESARE: ({ palette }) => ({
    wash: palette.RESBL,
    fillOpacity: 0.4,
    ...line(palette.CHMGD, 1.5, 6, 3),
    priority: 4,
  }),
  // Caution areas and dumping grounds. Below the restricted areas, whose bans are more important in the popup.
  CTNARE: ({ palette }) => ({
    ...line(palette.CHMGD, 1, 2, 4),
    iconSvg: symbols.caution(palette.CHMGD),
    iconSize: 18,
    priority: 3.5,
  }),
  DMPGRD: ({ palette }) => ({
    ...line(palette.CHBLK, 1, 6, 4),
    iconSvg: symbols.caution(palette.CHBLK),
    iconSize: 18,
    priority: 3.5,
  }),
  // Anchorages.
  ACHARE: ({ palette }) => ({
    fillColor: `${palette.CHYLW}20`,
    fillOpacity: 0.2,
    ...line(palette.CHMGD, 1, 4, 4),
    iconSvg: symbols.anchor(palette.CHMGD),
    iconSize: 18,
    priority: 4,
  }),
  // Lanes of traffic separation schemes.
  TSSLPT: ({ palette }) => ({
    fillColor: palette.TRFCF,
    fillOpacity: 0.25,
    ...line(palette.TRFCD, 1.5),
    iconSvg: symbols.laneArrow(palette.TRFCD),
    iconSize: 20,
    priority: 5,
  }),
  // Land. Above all depth areas, which would cover tiny islets.
  LNDARE: ({ palette }) => ({
    ...ground(palette, 'LANDA', 'none'),
    ...line(palette.CSTLN, 1),
    priority: 5.5,
  }),
  // Depth contours.
  DEPCNT({ attribute, palette }) {
    const depth = attribute('VALDCO') ?? 0;
    return {
      ...line(palette.CHGRD, 0.8, 4, 2),
      ...(depth > 0 && { label: String(depth), labelColor: palette.CHGRD, labelSize: 10 }),
      minZoom: 10,
      priority: 6,
    };
  },
  NAVLNE: ({ palette }) => ({ ...line(palette.CHMGD, 1, 8, 4), priority: 7 }), // leading lines
  SLCONS: shoreStructure,
  PONTON: shoreStructure,
  HULKES: shoreStructure,
  FLODOC: shoreStructure,
  LOGPON: shoreStructure,
  OILBAR: shoreStructure,
  GRIDRN: shoreStructure,
  CAUSWY: shoreStructure,
  DAMCON: shoreStructure,
  DYKCON: shoreStructure,
  GATCON: shoreStructure,
  BRIDGE: ({ palette }) => ({
    ...line(palette.CHBRN, 2),
    iconSvg: symbols.bridge(palette.CHBRN),
    iconSize: 20,
    priority: 11,
  }),
  CBLOHD: overheadLine,
  PIPOHD: overheadLine,
  CONVYR: overheadLine,
  COALNE: ({ palette }) => ({ ...line(palette.CSTLN, 1.5), priority: 20 }),
  SOUNDG({ attribute, palette, depths }) {
    const depthM = attribute('DEPTH') ?? attribute('depth');
    if (depthM === null) return null;
    const isShallow = depthM < depths.safetyDepth;
    return {
      label: soundingText(depthM),
      depthM,
      labelColor: isShallow ? palette.SNDG2 : palette.SNDG1,
      labelSize: 11,
      isBold: isShallow,
      minZoom: isShallow ? 10 : 12,
      priority: isShallow ? 15 : 8,
    };
  },
  BOYLAT: buoyStyle,
  BOYSPP: (context) => ({ ...buoyStyle(context), priority: 13.5 }), // below the lateral buoys, which mark the channel
  BOYINB: buoyStyle,
  BOYWTW: buoyStyle,
  BOYCAR: cardinalStyle,
  BOYISD: isolatedDangerStyle,
  BOYSAW: safeWaterStyle,
  LITFLT: lightVesselStyle,
  LITVES: lightVesselStyle,
  BCNLAT: beaconStyle(symbols.beacon),
  BCNCAR: cardinalStyle,
  BCNISD: isolatedDangerStyle,
  BCNSAW: safeWaterStyle,
  BCNSPP: beaconStyle(symbols.specialBeacon),
  BCNWTW: beaconStyle(symbols.specialBeacon),
  LIGHTS({ attribute, palette }) {
    const code = attribute('COLOUR');
    const colour = lightColour(code, palette);
    const name = palette.isRedNight ? LIGHT_NAMES[code ?? 0] : undefined;
    return isMajorLight(attribute('VALNMR'))
      ? { iconSvg: symbols.majorLight(colour, name), iconSize: 24, priority: 18 }
      : { iconSvg: symbols.minorLight(colour, name), iconSize: 16, priority: 13 };
  },
  WRECKS: (context) => sunken(context, 'wreck', 18),
  OBSTRN: (context) => sunken(context, 'obstruction', 16),
  UWTROC: (context) => sunken(context, 'rock', 16),
  OFSPLF: (context) => structure(context, symbols.platform, 18, 16),
  PILPNT: (context) => structure(context, symbols.pile, 10, 12),
  PYLONS: (context) => structure(context, symbols.pylon, 14, 12),
  FSHFAC: (context) => structure(context, symbols.fishStakes, 18, 12),
  MARCUL: (context) => structure(context, symbols.fishStakes, 18, 12),
  FOGSIG: ({ palette }) => ({ iconSvg: symbols.fogSignal(palette.CHMGD), iconSize: 16, priority: 10 }),
  MORFAC: ({ palette }) => ({ iconSvg: symbols.mooring(palette.CHBLK), iconSize: 14, priority: 9 }),
};

/** Size of marks. Larger under the red filter, where filled and hollow symbols are harder to tell apart than red and green. */
const markSizePx = (px: number, { isRedNight }: EncColorPalette) => (isRedNight ? 1.4 * px : px);

function buoyStyle({ attribute, palette }: StyleContext) {
  const shape = BUOY_SHAPES[attribute('BOYSHP') ?? 0] ?? symbols.pillarBuoy;
  return {
    iconSvg: shape(paintOf(attribute('COLOUR'), palette)),
    iconSize: markSizePx(20, palette),
    priority: 14,
  };
}

function beaconStyle(symbol: (paint: symbols.Paint) => string): Style {
  return ({ attribute, palette }) => ({
    iconSvg: symbol(paintOf(attribute('COLOUR'), palette)),
    iconSize: markSizePx(18, palette),
    priority: 14,
  });
}

function isolatedDangerStyle({ palette }: StyleContext) {
  return {
    iconSvg: symbols.isolatedDangerMark(markColours(palette)),
    iconSize: 28,
    priority: 16,
  };
}

function safeWaterStyle({ palette }: StyleContext) {
  return { iconSvg: symbols.safeWaterMark(markColours(palette)), iconSize: 22, priority: 13 };
}

function lightVesselStyle({ attribute, palette }: StyleContext) {
  return { iconSvg: symbols.lightVessel(paintOf(attribute('COLOUR'), palette)), iconSize: 24, priority: 14 };
}

/** An overhead cable, pipe or conveyor. */
function overheadLine({ palette }: StyleContext) {
  return { ...line(palette.CHBLK, 2, 9, 3, 2, 3), priority: 11 };
}

/** A structure that rises out of the water. */
function structure(
  { palette }: StyleContext,
  symbol: (colour: string) => string,
  iconSize: number,
  priority: number,
) {
  return { iconSvg: symbol(palette.CHBLK), iconSize, ...line(palette.CHBLK, 1.5, 4, 2), priority };
}

/** The quadrants of cardinal marks, by the codes of the attribute CATCAM. */
const QUADRANTS: Readonly<Record<number, symbols.Quadrant>> = { 1: 'N', 2: 'E', 3: 'S', 4: 'W' };

function cardinalStyle({ attribute, palette }: StyleContext) {
  const quadrant = QUADRANTS[attribute('CATCAM') ?? 0] ?? null;
  return {
    iconSvg: symbols.cardinalMark(quadrant, markColours(palette)),
    iconSize: 28,
    priority: 14,
  };
}

/** A wreck, rock or obstruction. One of unknown depth counts as dangerous. Line and fill are for those charted as an area. */
function sunken(
  { attribute, palette, depths }: StyleContext,
  object: symbols.SunkenObject,
  iconSize: number,
): ReturnType<Style> {
  const depthM = attribute('VALSOU');
  if (depthM !== null && depthM >= depths.safetyDepth) {
    const colour = object === 'rock' ? palette.CHRED : palette.CHBLK;
    return {
      iconSvg: symbols.sunkenObject(object, colour),
      iconSize,
      ...line(colour, 1.5, 2, 2),
      ...(object === 'rock' ? { priority: 16 } : { minZoom: 11, priority: 10 }),
    };
  }
  const depth = depthM === null ? null : soundingText(depthM);
  return {
    iconSvg: symbols.sunkenDanger(object, depth, { fill: palette.CHRED, line: palette.HALO }),
    iconSize: depth === null ? 19 : 24,
    hasIconInArea: true,
    fillColor: palette.CHRED,
    fillOpacity: 0.25,
    ...line(palette.CHRED, 1.5, 2, 2),
    priority: 17,
  };
}

/** The fill of land and water. Opaque under the red filter, where a light base map would blur the steps of grey. */
const ground = (palette: EncColorPalette, colour: EncColour, water: EncFeatureStyle['water']) => ({
  fillColor: palette[colour],
  fillOpacity: palette.isRedNight ? 1 : water === 'none' ? 0.9 : 0.85,
  water,
});

function waterOf({ attribute, palette, depths }: StyleContext) {
  const colour = waterColour(attribute('DRVAL1'), attribute('DRVAL2'), depths);
  return ground(palette, colour, colour === 'DEPMD' || colour === 'DEPDW' ? 'safe' : 'unsafe');
}

/**
 * Returns the colour of a depth area by its shallower limit: one from 2 to 10 m isn't safe for a boat that needs 5 m. Without a
 * shallower limit, the area counts as very shallow.
 */
function waterColour(
  from: number | null,
  to: number | null,
  { safetyDepth, shallowDepth, deepDepth }: EncDepths,
) {
  if ((from ?? 0) < 0 || (to ?? 1) <= 0) return 'DEPIT';
  const reaches = (limit: number) => from !== null && from >= limit;
  if (!reaches(shallowDepth)) return 'DEPVS';
  if (!reaches(safetyDepth)) return 'DEPMS';
  return reaches(deepDepth) ? 'DEPDW' : 'DEPMD';
}

const BUOY_SHAPES: Readonly<Record<number, (paint: symbols.Paint) => string>> = {
  1: symbols.conicalBuoy,
  2: symbols.canBuoy,
  3: symbols.sphericalBuoy,
  4: symbols.pillarBuoy,
  5: symbols.sparBuoy,
};

/** Palette colours by the codes of the attribute COLOUR. */
const MARK_COLOURS = { 1: 'CHWHT', 2: 'CHBLK', 3: 'CHRED', 4: 'CHGRN', 6: 'CHYLW', 11: 'CHCOR' } as const;
const LIGHT_COLOURS = { 3: 'LITRD', 4: 'LITGN', 6: 'LITYW', 11: 'LITYW', 12: 'LITYW' } as const;

/** Letters for the colours of lights, which can't be seen under the red filter. */
const LIGHT_NAMES: Readonly<Record<number, string>> = { 3: 'R', 4: 'G' };

const BLACK = '#000';
const WHITE = '#fff';
const GREY = '#808080';

/** The colours of a mark. Under the red filter, red marks are filled and green ones hollow. */
function paintOf(code: number | null, palette: EncColorPalette): symbols.Paint {
  if (!palette.isRedNight)
    return { fill: palette[MARK_COLOURS[code as keyof typeof MARK_COLOURS] ?? 'CHMGD'], line: BLACK };
  return code === 3 ? { fill: WHITE, line: BLACK } : { fill: code === 4 ? BLACK : GREY, line: WHITE };
}

function markColours({ isRedNight, CHBLK, CHRED, CHYLW, CHWHT }: EncColorPalette): symbols.MarkColours {
  return isRedNight
    ? { black: BLACK, red: GREY, yellow: WHITE, white: WHITE, topmark: WHITE, line: WHITE }
    : { black: CHBLK, red: CHRED, yellow: CHYLW, white: CHWHT, topmark: CHBLK, line: BLACK };
}

const lightColour = (code: number | null, palette: EncColorPalette) =>
  palette[LIGHT_COLOURS[code as keyof typeof LIGHT_COLOURS] ?? 'LITWT'];

/** Formats a depth: to a tenth of a metre below 31 m, and never as "-0". */
function soundingText(depthM: number): string {
  const scale = depthM < 31 ? 10 : 1;
  // 1e-9 makes up for the rounding errors of floating-point numbers.
  const rounded = (Math.sign(depthM) * Math.round(Math.abs(depthM) * scale + 1e-9)) / scale;
  return (rounded || 0).toFixed(scale === 10 ? 1 : 0);
}
