import { expect, test } from 'vitest';
import { formatEncAttributeValue, shownAttributes } from './encNames';

// Electronic charts store attributes by their codes in the standard S-57.
test.each([
  ['COLOUR', '[ "3", "1" ]', 'red, white', 'rouge, blanc'],
  ['LITCHR', 2, 'flashing', 'à éclats'],
  ['LITCHR', 99, '99', '99'], // no such light character
  ['SIGPER', 2.5, '2.5 s', '2,5 s'], // period of a light
  ['VALNMR', 15, '15 NM', '15 NM'], // range of a light
  ['OBJNAM', '2', '2', '2'], // a buoy named "2"
  ['NATCON', '[ "2", "7" ]', '2, 7', '2, 7'], // an attribute whose codes have no names here
])(
  'the attribute %s with the value %s is shown as "%s", in French as "%s"',
  (attribute, value, english, french) => {
    expect(formatEncAttributeValue(attribute, value, 'en')).toBe(english);
    expect(formatEncAttributeValue(attribute, value, 'fr')).toBe(french);
  },
);

test('an overhead cable always has a clearance, which is null if the chart doesn’t give it', () => {
  // CBLOHD is an overhead cable; VERCSA and VERCLR are clearances.
  expect(shownAttributes({ _layer: 'CBLOHD', CATCBL: 1, VERCSA: 12 })).toEqual([
    ['CATCBL', 1],
    ['VERCSA', 12],
  ]);
  const [, clearance] = shownAttributes({ _layer: 'CBLOHD', CATCBL: 1 });
  expect(clearance).toEqual(['VERCLR', null]);
  expect(formatEncAttributeValue('VERCLR', null, 'en')).toBe('--');
});

test('the name comes first, then attributes with a label, then others; internal ones are left out', () => {
  const properties = { _layer: 'BOYLAT', SCAMIN: 9, COLOUR: '3', OBJNAM: 'N 3', FIDN: 17, BOYSHP: null };
  expect(shownAttributes(properties).map(([name]) => name)).toEqual(['OBJNAM', 'COLOUR', 'SCAMIN']);
});
