import { expect, test } from 'vitest';
import { checkProposal } from './checkProposal';
import {
  closeLastBlock,
  findRouteIdsInText,
  parseProposedRoutes,
  parseRouteBlocks,
  stripRoutePlanBlock,
} from './proposals';

/** A language model's answer with a route: the name, latitude and longitude of each stop. */
const answer = `Two days.

\`\`\`BRVROUTE
Round Cap Corse
Marseille | 43.29 | 5.36
Northpole | 95 | 10
Lyon | 45.75 | 4.85
Calvi | 42.60° | 8.70
Baie Inconnue | 43.02 | 9.46
\`\`\``;

test('a proposed route goes round land, without the stops that no boat can reach', async () => {
  const [proposed] = parseRouteBlocks(answer);
  if (!proposed) throw new Error('none read');
  const { name, stops, leftOut, distanceNm } = await checkProposal(proposed);
  expect(name).toBe('Round Cap Corse');
  // "approximate" is the position of a built-in harbour, "unchecked" that of the model.
  expect(stops.map(({ name, position }) => [name, position])).toEqual([
    ['Marseille', 'approximate'],
    ['Calvi', 'approximate'],
    ['Baie Inconnue', 'unchecked'],
  ]);
  // Moved to the built-in harbour.
  expect(stops[1]).toMatchObject({ lat: expect.closeTo(42.57, 2), lng: expect.closeTo(8.76, 2) });
  expect(leftOut).toEqual([
    { name: 'Northpole', reason: 'nowhere' },
    { name: 'Lyon', reason: 'inland' },
  ]);
  expect(distanceNm).toBeGreaterThan(150);
});

test('the route block is hidden, also while it is being written', () => {
  for (let length = 'Two days.'.length; length <= answer.length; length++) {
    const visibleText = stripRoutePlanBlock(answer.slice(0, length));
    expect(visibleText.replace(/\s*`{0,2}$/, '')).toBe('Two days.');
  }
});

test('routes are read from the lines of an analysis, and passages are recognised by their ids', () => {
  const line = 'ROUTE:Route optimale|43.29,-2.00|95,10|42.50, -3.50|41.80,-5.20';
  expect(parseProposedRoutes(`\`${line}\`\nROUTE:One|43.29,-2.00\nROUTE:X|lat1,lng1|lat2,lng2`)).toEqual([
    {
      name: 'Route optimale',
      unreadable: ['95,10'],
      waypoints: [
        { name: 'Dep', lat: 43.29, lng: -2 },
        { name: 'WPT 2', lat: 42.5, lng: -3.5 },
        { name: 'Arr', lat: 41.8, lng: -5.2 },
      ],
    },
  ]);
  expect(findRouteIdsInText('**AN121** or AN121A, not XX12, an121 or AN121.')).toEqual(['AN121', 'AN121A']);
});

test('a position is read in any notation, and a stop without one is listed as unreadable', () => {
  const [route] = parseRouteBlocks(
    '```brvroute\nOver\nMindelo | 16.88 N | 25.0 W\nLe Marin | 14,47 | -60,87\nFort-de-France | 14°36′N, 61°04′W\nHorta | unknown\n```',
  );
  expect(route?.waypoints.map(({ name, lat, lng }) => [name, lat, Math.round(lng * 100) / 100])).toEqual([
    ['Mindelo', 16.88, -25],
    ['Le Marin', 14.47, -60.87],
    ['Fort-de-France', 14.6, -61.07],
  ]);
  expect(route?.unreadable).toEqual(['Horta']);
});

test('a long run of line breaks is handled in linear time', () => {
  const start = performance.now();
  expect(stripRoutePlanBlock(`Two days.${'\n'.repeat(100_000)}`)).toBe('Two days.');
  expect(performance.now() - start).toBeLessThan(500);
});

test('a complete answer with an unclosed block still proposes its route', () => {
  const open = answer.replace(/\n```$/, '');
  expect(parseRouteBlocks(open)).toEqual([]);
  expect(parseRouteBlocks(closeLastBlock(open))).toEqual(parseRouteBlocks(answer));
  expect(closeLastBlock(answer)).toBe(answer);
});

test('a place at sea whose name mentions a harbour isn’t moved to that harbour', async () => {
  const atSea = { lat: 43.05, lng: 9.5 };
  const waypoints = [
    { name: 'Off Cap Corse, north of Bastia', ...atSea },
    { name: 'Port of Bastia', lat: 42.7, lng: 9.46 },
  ];
  const { stops } = await checkProposal({ name: '', waypoints, unreadable: [] });
  expect(stops.map(({ position }) => position)).toEqual(['unchecked', 'approximate']);
  expect(stops[0]).toMatchObject(atSea);
});
