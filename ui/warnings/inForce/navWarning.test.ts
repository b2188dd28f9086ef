/*
 * Checks what is derived from a source's texts and lists: dates, severities, the copy that is
 * kept, the age filter and the coverage of a view. The functions get fixed texts, times and lists,
 * so the results depend neither on a network nor on the day of the run.
 */
import { expect, test } from 'vitest';
import { dateTimeIn } from '../dateTimeIn';
import { coverageOf } from './coverage';
import { classifyWarningSeverity, dedupeNavWarnings, type NavWarningSource, navWarning } from './navWarning';
import { isWithinWarningAge } from './useShownWarnings';

// The rows with null are dates that must be refused. If days rolled over, 30 February 2026 would
// silently become 2 March.
test.each([
  ['081653Z MAY 2026', '2026-05-08T16:53'],
  ['081200 UTC Dec 26', '2026-12-08T12:00'],
  ['2026-12-08', '2026-12-08T00:00'],
  ['08.12.2026 14:30', '2026-12-08T14:30'],
  ['321200 UTC Dec 26', null],
  ['300000 UTC Feb 26', null],
  ['2024', null],
])('the date in "%s" is %s', (text, expected) => {
  const time = dateTimeIn(text);
  // `&&` passes null on, which `new Date` would turn into 1 January 1970. The 16 characters end
  // with the minutes.
  expect(time && new Date(time).toISOString().slice(0, 16)).toBe(expected);
});

// Several texts have keywords of two severities, and the more severe must win: "Mines and a light"
// is "danger", not "caution". "Overboard" counts as danger only after words such as "man" or
// "persons", so lost containers stay a "warning".
test.each([
  ['DANGEROUS WRECKS', 'danger'],
  ['Mines and a light', 'danger'],
  ['Submarine cables and a light', 'warning'],
  ['BUOYS UNLIT', 'caution'],
  ['3 CONTAINERS ADRIFT', 'warning'],
  ['Conteneurs à la dérive', 'warning'],
  ['DERELICT SAILING VESSEL WITH A LIGHT', 'warning'],
  ['SHOAL DEPTH 3 METERS REPORTED', 'warning'],
  ['Nouveaux hauts-fonds', 'warning'],
  ['HAZARDOUS OPERATIONS, ROCKET LAUNCHING', 'danger'],
  ['Lancement de fusées', 'danger'],
  ['GUNNERY EXERCISES', 'danger'],
  ['Destroços perigosos', 'danger'],
  ['Épave dangereuse', 'danger'],
  ['Mouillage interdit', 'warning'],
  ['Feu éteint, bouées déplacées', 'caution'],
  ['MAN OVERBOARD IN 45-10N', 'danger'],
  ['SAILING VESSEL CAPSIZED', 'danger'],
  ['Attaque de pirates, voilier chaviré', 'danger'],
  ['Homem ao mar', 'danger'],
  ['SEMI-SUBMERGED OBJECT', 'warning'],
  ['Icebergs, objet semi-submergé', 'warning'],
  ['Objeto semissubmerso', 'warning'],
  ['Conteneur semi-immergé', 'warning'],
  ['TWO PERSONS OVERBOARD', 'danger'],
  ['CONTAINERS LOST OVERBOARD', 'warning'],
  ['DETERMINED', 'info'], // contains "mine", but not as a word
])('the severity of "%s" is %s', (text, severity) => expect(classifyWarningSeverity(text)).toBe(severity));

const warningBy = (source: NavWarningSource, navArea: string, messageNumber: string, dateIssued = '') =>
  navWarning({ source, key: messageNumber, title: '', description: '', dateIssued, navArea, messageNumber });

test('if two sources have the same warning, the preferred one’s copy is kept; the newest warnings come first', () => {
  const nga = warningBy('nga', 'II', '1/2026');
  const shom = warningBy('shom-text', 'II', '1/2026');
  const newer = warningBy('admiralty', 'I', '2/26', '081200 UTC Dec 26');
  // Both copies have the key "II-1/2026", and "shom-text" precedes "nga" in the order of
  // preference. Without a date the kept copy is sorted as 1 July 2026, after the warning of 8
  // December.
  expect(dedupeNavWarnings([nga, newer, shom])).toEqual([newer, shom]);
  // The preferred copy must also stay if it comes first.
  expect(dedupeNavWarnings([shom, nga])).toEqual([shom]);
});

test('a warning of which only the year is known passes every age filter', () => {
  const now = Date.UTC(2026, 11, 24);
  const [dated, undated] = [
    warningBy('nga', '4', '1/2026', '081200Z JUN 2026'),
    warningBy('shom-text', 'II', '1/2020'),
  ];
  // From 8 June to 24 December are about 199 days: too old for 30, but within 365.
  expect(isWithinWarningAge(dated, 30, now)).toBe(false);
  expect(isWithinWarningAge(dated, 365, now)).toBe(true);
  // The 2020 in its number doesn't count as a date, so `issuedAt` is null.
  expect(isWithinWarningAge(undated, 30, now)).toBe(true);
});

const ready = { phase: 'ready', warnings: [], fetchedAt: 5, isOld: false } as const;
const failed = { phase: 'failed', reason: 'No connection' } as const;
const sicily = { south: 36, west: 11, north: 39, east: 17 };
const channel = { south: 49, west: -5, north: 51, east: 1 };
/**
 * Its centre, at 31° W, is only in the first box below. Without the margins the view spans 40.5° W
 * to 21.5° W and still reaches the second box, which ends at 35° W and whose list failed: hence
 * "partly".
 */
const westOfIreland = { south: 45, west: -50, north: 60, east: -12 };

test.each([
  { waters: 'without a source', view: sicily, europe: ready, coverage: 'none' },
  { waters: 'whose source failed', view: channel, europe: failed, coverage: 'No connection' },
  { waters: 'with a current list', view: channel, europe: ready, coverage: 'ready' },
  { waters: 'with two sources, of which one failed', view: westOfIreland, europe: ready, coverage: 'partly' },
])('for waters $waters the reported coverage is "$coverage"', ({ view, europe, coverage }) => {
  const sources = [
    { boxes: [{ south: 48, west: -35, north: 65, east: 12 }], list: europe },
    { boxes: [{ south: 7, west: -98, north: 67, east: -35 }], list: failed },
  ];
  expect(coverageOf(view, sources, { none: 'none', partly: 'partly' })).toMatchObject(
    coverage === 'ready' ? { phase: 'ready', isOld: false } : { reason: coverage },
  );
});
