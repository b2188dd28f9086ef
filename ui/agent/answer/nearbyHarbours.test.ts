import { expect, test, vi } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { findKnowledge } from '../knowledge/findKnowledge';
import type { AgentAppContext } from './agentContext';
import { nearbyHarbours } from './nearbyHarbours';

// The searches end, however busy this computer is.
vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => new AbortController().signal);

const toVigo = [
  { lat: 48.36, lng: -4.55, name: 'Brest' },
  { lat: 42.24, lng: -8.73, name: 'Vigo' },
];
const contextAt = (boat: LatLng, waypoints: readonly LatLng[] = []): AgentAppContext => ({
  nowMs: Date.now(),
  boat: { ...boat, fixMinutesAgo: 0 },
  activeRoute: waypoints.length > 0 ? { name: '', waypoints, departureMs: Date.now(), speedKn: 6 } : null,
  polarName: null,
  mapCenter: boat,
  gribRefMs: null,
});

test.each([
  { where: 'half a mile off Calvi', boat: { lat: 42.575, lng: 8.765 }, first: /^Calvi/ },
  {
    where: 'off the Raz de Sein, bound for Vigo',
    boat: { lat: 47.95, lng: -5 },
    route: toVigo,
    first: /^(Audierne|Morgat|Camaret)/,
  },
  { where: 'in Mindelo', boat: { lat: 16.887, lng: -25.0 }, first: /^Mindelo/ },
])('$where the first harbour is $first, for shelter too', async ({ boat, route, first }) => {
  for (const question of [
    'Quel est le port le plus proche ?',
    'I need a safe harbour now',
    'Où s’abriter ?',
  ]) {
    const nearby = nearbyHarbours(contextAt(boat, route), question, new AbortController().signal);
    const [source] = await findKnowledge(question, 'en', { nearby });
    expect(source?.section, question).toMatch(first);
  }
});

test('in the Bay of Biscay the nearest harbour is a day’s sail away, not the next one to the route', async () => {
  const boat = { lat: 45, lng: -5 };
  const question = 'Where is the nearest harbour?';
  const nearby = nearbyHarbours(contextAt(boat, toVigo), question, new AbortController().signal);
  const earlierQuestions = 'How far to A Coruña?';
  const [source] = await findKnowledge(question, 'en', { nearby, earlierQuestions });
  expect(source).toMatchObject({ section: 'Gijón', text: expect.stringMatching(/9\d NM from the boat/) });
});
