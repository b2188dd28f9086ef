import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { doubtLines, readDoubt, withFullNote } from './positionDoubt';
import { useUserRoutes } from './useUserRoutes';

test.each([
  [{ name: 'Camaret (approximate position)' }, { name: 'Camaret', doubt: 'approximate' }],
  [{ name: 'Baie Inconnue (position non vérifiée)' }, { name: 'Baie Inconnue', doubt: 'unchecked' }],
  [{ note: 'Position approximative. Bouée 7' }, { note: 'Bouée 7', doubt: 'approximate' }],
  [{ name: 'Approximate position' }, { name: 'Approximate position' }],
] as const)('a route with the words in %o is read as %o', (waypoint, read) => {
  expect(readDoubt(waypoint)).toEqual(read);
});

test('a note for a file says that the position is approximate, and is read again', () => {
  const waypoint = { name: 'Camaret', note: 'Buoy 7', doubt: 'approximate' } as const;
  const written = withFullNote(waypoint, textsIn('en'));
  expect(written).toEqual({ name: 'Camaret', note: 'Approximate position. Buoy 7' });
  expect(readDoubt(written)).toEqual(waypoint);
  expect(doubtLines([waypoint, { name: 'Brest' }, waypoint], textsIn('en'))).toEqual([
    'Approximate position: Camaret',
  ]);
});

test('a waypoint at a harbour is approximate until it is moved', () => {
  const { addSeaSeekWaypoint, moveWaypoint } = useUserRoutes.getState();
  addSeaSeekWaypoint({ id: 'camaret', name: 'Camaret', lat: 48.28, lng: -4.59, isApproximate: true });
  const firstWaypoint = () => useUserRoutes.getState().routes[0]?.waypoints[0];
  expect(firstWaypoint()).toMatchObject({ name: 'Camaret', doubt: 'approximate' });
  moveWaypoint(useUserRoutes.getState().routes[0]?.id ?? '', firstWaypoint()?.id ?? '', 48.281, -4.592);
  expect(firstWaypoint()?.doubt).toBeUndefined();
});

test('a route is called after its first and last place until the sailor names it', () => {
  const { createRoute, addNamedWaypoint, reverseRoute, renameRoute } = useUserRoutes.getState();
  const id = createRoute();
  const name = () => useUserRoutes.getState().routes.find((route) => route.id === id)?.name;
  addNamedWaypoint('Brest', 48.38, -4.49);
  expect(name()).toBe('Brest');
  addNamedWaypoint('Camaret', 48.28, -4.59);
  expect(name()).toBe('Brest → Camaret');
  reverseRoute(id);
  expect(name()).toBe('Camaret → Brest');
  renameRoute(id, 'Sunday');
  addNamedWaypoint('Morgat', 48.22, -4.5);
  expect(name()).toBe('Sunday');
});
