import { expect, test } from 'vitest';
import { lackOf, windAgainstCurrentRisk } from './windAgainstCurrent';

test.each([
  { wind: [16, 0], current: [1.2, 0], risk: 'severe' },
  { wind: [16, 350], current: [1.2, 30], risk: 'severe' },
  { wind: [16, 0], current: [1.2, 50], risk: 'moderate' },
  { wind: [15, 0], current: [0.99, 0], risk: 'moderate' },
  { wind: [11.9, 0], current: [3, 0], risk: null },
  { wind: [30, 0], current: [3, 180], risk: null },
])('wind $wind and stream $current: $risk', ({ wind, current, risk }) => {
  const [speed = 0, from = 0] = wind;
  const [velocity = 0, towards = 0] = current;
  expect(windAgainstCurrentRisk({ speed, direction: from }, { velocity, direction: towards })).toBe(risk);
});

const known = { wind: 'ready', current: 'ready', races: 0, hasWindless: false, hasUnknown: false } as const;
test.each([
  { ...known, lack: null },
  { ...known, wind: 'nothing' as const, lack: 'noWind' },
  { ...known, current: 'nothing' as const, lack: 'noCurrent' },
  { ...known, current: 'nothing' as const, races: 2, lack: 'racesOnly' },
  { ...known, current: 'loading' as const, hasWindless: true, lack: null },
  { ...known, hasWindless: true, lack: 'partly' },
  { ...known, hasUnknown: true, lack: 'noRaces' },
])('wind $wind, current $current and $races races lack $lack', ({ lack, ...all }) => {
  expect(lackOf(all)).toBe(lack);
});
