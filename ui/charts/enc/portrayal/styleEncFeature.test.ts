/*
 * Calls styleEncFeature with single objects and compares the style it returns with tokens of the
 * same palette, so that a colour can change without breaking most tests. Most cases go through the
 * helper style, which fixes the day palette and the depth limits; the tests of night mode pass
 * RED_NIGHT themselves. Icons are percent-encoded data URLs and have to be decoded before their
 * SVG can be searched. Missing icons become an empty string, which makes a positive match fail
 * instead of throwing.
 */
import { expect, test } from 'vitest';
import { ENC_CLASSES } from '../../../../common/encClasses';
import { ENC_CLASS_NAMES } from '../encNames';
import { encPalette, encPaletteForBaseMap, RED_NIGHT } from './palettes';
import { styleEncFeature } from './styleEncFeature';

const day = encPalette('day');
/**
 * A limit counts as reached when DRVAL1 equals it, so the cases below use 2, 5 and 30 themselves
 * as well as values beside them.
 */
const depths = { safetyDepth: 5, shallowDepth: 2, deepDepth: 30 };
/**
 * Zoom 16 is above the highest minimum that a style sets itself, 12 for deep soundings, and leaves
 * sizes unscaled.
 */
const style = (objectClass: string, properties: Record<string, unknown>, zoom = 16) =>
  styleEncFeature(objectClass, properties, zoom, day, depths);

test.each([
  // The colours are for ground that dries (IT), and for very shallow (VS) to deep water (DW).
  [{ DRVAL1: -1, DRVAL2: 0 }, 'DEPIT'],
  [{ DRVAL1: 0, DRVAL2: 2 }, 'DEPVS'],
  [{ DRVAL1: 2, DRVAL2: 10 }, 'DEPMS'],
  [{ DRVAL1: 4.9, DRVAL2: 50 }, 'DEPMS'],
  [{ DRVAL1: 5, DRVAL2: 10 }, 'DEPMD'],
  [{ DRVAL1: 30, DRVAL2: 50 }, 'DEPDW'],
  [{ DRVAL2: 30.1 }, 'DEPVS'], // without a shallower limit, the area counts as very shallow
  [{}, 'DEPVS'],
] as const)(
  'the colour of a depth area depends on its shallower limit, DRVAL1: %o gives %s',
  (limits, colour) => {
    expect(style('DEPARE', limits)?.fillColor).toBe(day[colour]);
    expect(style('DRGARE', limits)?.fillColor).toBe(day[colour]); // a dredged area
  },
);

// Below 31 m, tenths are kept: 30.96 becomes 309.6, then 310, and so "31.0", while 31.4 loses its
// decimal. The sign is put back after rounding, so -0.04 would be "-0.0" without the fallback to
// 0.
test.each([
  [4.25, '4.3'],
  [12, '12.0'],
  [30.96, '31.0'],
  [31.4, '31'],
  [-0.06, '-0.1'],
  [-0.04, '0.0'],
])('a sounding of %f m is labelled %s', (DEPTH, label) => {
  expect(style('SOUNDG', { DEPTH })?.label).toBe(label);
});

// Each case checks both sides of its limit. The greater of the style's own minimum and that of
// drawnFromZoom applies. A depth equal to the safety depth counts as deep enough, which delays the
// sounding from zoom 10 to 12.
test.each([
  { why: 'a wreck of unknown depth', objectClass: 'WRECKS', properties: {}, from: 8 },
  { why: 'a wreck at the safety depth', objectClass: 'WRECKS', properties: { VALSOU: 5 }, from: 11 },
  { why: 'a shallow sounding', objectClass: 'SOUNDG', properties: { depth: 4.99 }, from: 10 },
  { why: 'a sounding at the safety depth', objectClass: 'SOUNDG', properties: { DEPTH: 5 }, from: 12 },
  { why: 'a contour', objectClass: 'DEPCNT', properties: { VALDCO: 4.5 }, from: 10 },
  { why: 'a light of 10 miles', objectClass: 'LIGHTS', properties: { VALNMR: 10 }, from: 8 },
  { why: 'a light of 9.9 miles', objectClass: 'LIGHTS', properties: { VALNMR: 9.9 }, from: 11 },
])('$why is drawn from zoom $from', ({ objectClass, properties, from }) => {
  expect(style(objectClass, properties, from - 1)).toBeNull();
  expect(style(objectClass, properties, from)).not.toBeNull();
});

test.each(['WRECKS', 'OBSTRN', 'UWTROC'])(
  'a %s shallower than the safety depth, or of unknown depth, has a filled sign with its depth',
  (objectClass) => {
    const sign = (VALSOU?: number) => decodeURIComponent(style(objectClass, { VALSOU })?.iconSvg ?? '');
    // Matches only if the fill is directly followed by the stroke, the order in which body writes
    // them.
    const filled = `fill="${day.CHRED}" stroke="${day.HALO}"`;
    expect(sign(3)).toContain(filled);
    expect(sign(3)).toContain('>3.0<');
    expect(sign()).toContain(filled);
    expect(sign(5)).not.toContain(filled);
  },
);

test('every S-57 class that tiles can contain has a name, and a style in all palettes', () => {
  for (const s57 of ENC_CLASSES) {
    for (const palette of [...(['day', 'dusk', 'night'] as const).map(encPalette), RED_NIGHT]) {
      // DEPTH is needed for soundings, which without it have no style and would give "null" here.
      // An undefined colour would show up as text within the icon's SVG.
      const drawn = styleEncFeature(s57, { DEPTH: 1 }, 16, palette, depths);
      expect(JSON.stringify(drawn), s57).not.toMatch(/null|undefined/);
    }
    expect(ENC_CLASS_NAMES[s57], s57).toBeDefined();
  }
});

// The colours arrive as a JSON list in a string, of which the first item counts. CATLAM is passed
// to show that it has no influence.
test('a buoy is drawn in the first of its charted colours, whatever its lateral side', () => {
  // In S-57 the colour 1 is white, 3 red and 4 green.
  const buoy = (COLOUR: string) => decodeURIComponent(style('BOYLAT', { CATLAM: 2, COLOUR })?.iconSvg ?? '');
  expect(buoy('[ "3", "1" ]')).toContain(day.CHRED);
  expect(buoy('[ "4" ]')).toContain(day.CHGRN);
});

test('an object whose class has no style isn’t drawn', () => expect(style('SBDARE', {})).toBeNull());

test('under the red filter, lateral marks, land and water can be told apart without colours', () => {
  const styleAtNight = (objectClass: string, properties: Record<string, unknown>) =>
    styleEncFeature(objectClass, properties, 16, RED_NIGHT, depths);
  const symbol = (objectClass: string, COLOUR: string) =>
    decodeURIComponent(styleAtNight(objectClass, { COLOUR })?.iconSvg ?? '');
  expect(symbol('BOYLAT', '["3"]')).toContain('fill="#fff"');
  expect(symbol('BOYLAT', '["4"]')).toMatch(/fill="#000" stroke="#fff"/);
  expect(symbol('LIGHTS', '["4"]')).toContain('>G<');
  // From deep water to ground that dries, and land.
  const greys = [
    styleAtNight('DEPARE', { DRVAL1: 30 }),
    styleAtNight('DEPARE', { DRVAL1: 5 }),
    styleAtNight('DEPARE', { DRVAL1: 2 }),
    styleAtNight('DEPARE', { DRVAL1: -1 }),
    styleAtNight('LNDARE', {}),
  ].map((drawn) => Number.parseInt(drawn?.fillColor?.slice(1, 3) ?? '', 16));
  // These are 0, 8, 30, 42 and 52 percent of 255, rounded: 8 percent is 20.4, hence 20. The order
  // must stay ascending for the areas to be distinguishable.
  expect(greys).toEqual([0, 20, 77, 107, 133]);
});

test.each(['osm', 'ocean', 'shom', 'dark'] as const)(
  'the palette for the base map "%s" matches its brightness',
  (map) => {
    expect(encPaletteForBaseMap(map)).toBe(map === 'dark' ? 'night' : 'day');
  },
);
