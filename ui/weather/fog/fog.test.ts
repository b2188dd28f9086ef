import { expect, test } from 'vitest';
import { capeRiskLevel } from './thunder';
import { formatVisibilityDistance, visibilityClass } from './visibility';

test.each([
  { metres: 150, id: 'denseFog', text: '150 m' },
  { metres: 1000, id: 'mist', text: '1.0 km' },
  { metres: 12_345, id: 'good', text: '12 km' },
])('$metres m of visibility are $id and are written $text', ({ metres, id, text }) => {
  expect(visibilityClass(metres).id).toBe(id);
  expect(formatVisibilityDistance(metres)).toBe(text);
});

test.each([
  { cape: 299, id: 'none' },
  { cape: 300, id: 'low' },
  { cape: 2500, id: 'high' },
])('the risk of thunderstorms at a CAPE of $cape J/kg is $id', ({ cape, id }) => {
  expect(capeRiskLevel(cape)?.id ?? 'none').toBe(id);
});
