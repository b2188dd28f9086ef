import { baseMapFor, type MapStyle } from '../../../core/map/baseMaps';

export type EncPaletteMode = 'day' | 'dusk' | 'night';

/** The colours of electronic charts by day, at dusk and at night. Most tokens are those of the IHO's standard S-52. */
const TOKENS = {
  // Water, from drying areas to the deepest.
  DEPIT: ['#a1d9b8', '#6b9a80', '#2a5040'],
  DEPVS: ['#b1e2f5', '#7ba8c4', '#2a5068'],
  DEPMS: ['#8ccbea', '#5e94b0', '#1e4058'],
  DEPMD: ['#5ba8d4', '#3d729a', '#153048'],
  DEPDW: ['#3a7fbd', '#2a5580', '#0e2038'],
  // Land and coastline.
  LANDA: ['#e8deb5', '#9a9070', '#3a3418'],
  CSTLN: ['#5a3a00', '#c0a060', '#a08040'],
  // Marks and lines: black, greys, brown, magenta, red, green, yellow, white and orange.
  CHBLK: ['#1a1a1a', '#d0d0d0', '#c0c0c0'],
  CHGRD: ['#7a7a7a', '#888888', '#707070'],
  CHGRF: ['#b0b0b0', '#606060', '#484848'],
  CHBRN: ['#a08050', '#6a5030', '#4a3a14'],
  CHMGD: ['#c8008c', '#d070b0', '#d060a0'],
  CHRED: ['#c80000', '#e04040', '#d04040'],
  CHGRN: ['#008c00', '#40b040', '#40a040'],
  CHYLW: ['#e8c800', '#c0a030', '#a08020'],
  CHWHT: ['#ffffff', '#d0d0d0', '#a0a0a0'],
  CHCOR: ['#ff8c00', '#d08040', '#c08030'],
  // Soundings: deep enough, and too shallow.
  SNDG1: ['#1a1a1a', '#c0c0c0', '#a0a0a0'],
  SNDG2: ['#c80000', '#e04040', '#d04040'],
  // Lights.
  LITRD: ['#ff0000', '#e04040', '#a03030'],
  LITGN: ['#00e000', '#40d040', '#30a030'],
  LITYW: ['#ffff00', '#d0d040', '#a0a030'],
  LITWT: ['#ffffff', '#d0d0d0', '#808080'],
  // Traffic lanes, with their fill, and restricted areas.
  TRFCD: ['#c8008c', '#b060a0', '#803060'],
  TRFCF: ['#c8008c40', '#b060a030', '#80306020'],
  RESBL: ['#c8008c30', '#b060a020', '#80306015'],
  /** The outline of texts, which makes them readable on any background. */
  HALO: ['#f4fafd', '#14283c', '#08121e'],
} as const;

export type EncColour = keyof typeof TOKENS;
export type EncColorPalette = Readonly<Record<EncColour, string>> & {
  /** Drawn under the window's red filter, where only brightness can be distinguished. */
  readonly isRedNight?: boolean;
};

const paletteOf = (column: 0 | 1 | 2) =>
  Object.fromEntries(Object.entries(TOKENS).map(([token, colours]) => [token, colours[column]])) as Record<
    EncColour,
    string
  >;

const PALETTES: Record<EncPaletteMode, EncColorPalette> = {
  day: paletteOf(0),
  dusk: paletteOf(1),
  night: paletteOf(2),
};

export const encPalette = (mode: EncPaletteMode) => PALETTES[mode];

const grey = (percent: number) =>
  `#${Math.round(2.55 * percent)
    .toString(16)
    .padStart(2, '0')
    .repeat(3)}`;
const WHITE = grey(100);
const NONE = '#00000000';

/**
 * The greys for night mode, in which a filter turns the whole window red. The steps between areas are large enough to be
 * visible when dimmed; marks, coast and safety contour are about twice as bright as any area.
 */
export const RED_NIGHT: EncColorPalette = {
  ...(Object.fromEntries(Object.keys(TOKENS).map((token) => [token, WHITE])) as Record<EncColour, string>),
  DEPDW: grey(0),
  DEPMD: grey(8),
  DEPMS: grey(30),
  DEPVS: grey(34),
  DEPIT: grey(42),
  LANDA: grey(52),
  CHGRF: grey(24),
  CHGRD: grey(60),
  CHBRN: grey(70),
  SNDG1: grey(80),
  TRFCF: NONE,
  RESBL: NONE,
  HALO: grey(0),
  isRedNight: true,
};

export const encPaletteForBaseMap = (style: MapStyle): EncPaletteMode =>
  baseMapFor(style).light ? 'day' : 'night';
