/*
 * Checks the names of printed files: forbidden characters, the cut of long titles, and the time in
 * front.
 */
import { expect, test } from 'vitest';
import { pdfName } from './printing';

// The second title has 81 characters, 6 too many, so its middle part shrinks from 37 to 31.
test.each([
  [
    'Brivanta · Brest → A Coruña · departure Thu 24 Dec 14:00 UTC',
    'Brivanta · Brest → A Coruña · departure Thu 24 Dec 14 00 UTC',
  ],
  [
    'Brivanta · Brest → A Coruña, by way of Belle-Île · departure Thu 24 Dec 14:00 UTC',
    'Brivanta · Brest → A Coruña, by way of Bel · departure Thu 24 Dec 14 00 UTC',
  ],
  ['Étoile: log', 'Étoile log'],
])('the file of "%s" has its date', (title, name) => {
  expect(pdfName(title, new Date('2026-12-24T13:05:09Z'))).toBe(`2026-12-24 13.05.09 ${name}.pdf`);
});
