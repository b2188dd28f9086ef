import { expect, test } from 'vitest';
import { dateTimeIn } from '../dateTimeGroup';
import { coverageOf } from './coverage';
import { classifyWarningSeverity, dedupeNavWarnings, type NavWarningSource, navWarning } from './navWarning';
import { isWithinWarningAge } from './useShownWarnings';

test.each([
  ['081653Z MAY 2026', '2026-05-08T16:53'],
  ['081200 UTC Dec 26', '2026-12-08T12:00'],
  ['2026-12-08', '2026-12-08T00:00'],
  ['08.12.2026 14:30', '2026-12-08T14:30'],
  ['321200 UTC Dec 26', null],
  ['300000 UTC Feb 26', null],
  ['2024', null],
])('"%s" is %s', (text, expected) => {
  const time = dateTimeIn(text);
  expect(time && new Date(time).toISOString().slice(0, 16)).toBe(expected);
});

test.each([
  ['DANGEROUS WRECKS', 'danger'],
  ['Mines and a light', 'danger'],
  ['Submarine cables and a light', 'warning'],
  ['BUOYS UNLIT', 'caution'],
  ['Destroços perigosos', 'danger'],
  ['DETERMINED', 'info'],
])('%s: %s', (text, severity) => expect(classifyWarningSeverity(text)).toBe(severity));

const told = (source: NavWarningSource, navArea: string, messageNumber: string, dateIssued = '') =>
  navWarning({ source, key: messageNumber, title: '', description: '', dateIssued, navArea, messageNumber });

test('of a warning that two sources give, the better copy stays, and the newest stand first', () => {
  const [nga, shom] = [told('nga', 'II', '1/2026'), told('shom-text', 'II', '1/2026')];
  const newer = told('admiralty', 'I', '2/26', '081200 UTC Dec 26');
  expect(dedupeNavWarnings([nga, newer, shom])).toEqual([newer, shom]);
  expect(dedupeNavWarnings([shom, nga])).toEqual([shom]);
});

test('a warning known by its year only passes every age', () => {
  const now = Date.UTC(2026, 11, 24);
  const [dated, undated] = [
    told('nga', '4', '1/2026', '081200Z JUN 2026'),
    told('shom-text', 'II', '1/2020'),
  ];
  expect([dated, undated].map((one) => isWithinWarningAge(one, 30, now))).toEqual([false, true]);
  expect(isWithinWarningAge(dated, 365, now)).toBe(true);
});

const ready = { phase: 'ready', warnings: [], fetchedAt: 5, isOld: false } as const;
const failed = { phase: 'failed', reason: 'No connection' } as const;
const sicily = { south: 36, west: 11, north: 39, east: 17 };
const channel = { south: 49, west: -5, north: 51, east: 1 };
const westOfIreland = { south: 45, west: -50, north: 60, east: -12 };

test.each([
  { why: 'that no source tells of', view: sicily, europe: ready, reason: 'none' },
  { why: 'whose source failed', view: channel, europe: failed, reason: 'No connection' },
  { why: 'of a list that came today', view: channel, europe: ready, reason: undefined },
  { why: 'whose far side failed', view: westOfIreland, europe: ready, reason: 'partly' },
])('an empty chart of waters $why: $reason', ({ view, europe, reason }) => {
  const sources = [
    { boxes: [{ south: 48, west: -35, north: 65, east: 12 }], news: europe },
    { boxes: [{ south: 7, west: -98, north: 67, east: -35 }], news: failed },
  ];
  expect(coverageOf(view, sources, { none: 'none', partly: 'partly' })).toMatchObject(
    reason ? { reason } : { phase: 'ready', isOld: false },
  );
});
