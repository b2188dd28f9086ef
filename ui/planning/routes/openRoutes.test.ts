/*
 * Plays a second window that stores routes, and checks that this one takes them over without
 * storing anything itself. Storage, page events and address are stubs, so a change from elsewhere
 * is a write to the storage followed by a hand-made event.
 */
import { expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { SAVED_ROUTES_STORAGE_KEY as KEY } from './savedRoutes';

const wayTo = (lat: number) => [
  { id: 'wp-1', lat: 48, lng: -5 },
  { id: 'wp-2', lat, lng: -5 },
];
const route = (id: string, more: object = {}) => ({ id, name: id, waypoints: wayTo(49), ...more });
const found = { lat: 48.5, lng: -5, atMs: 1, againstNm: [0] };
const progress = { nextId: 'wp-2', hasArrived: false };

test('what a window from before an update stores is taken over, and not written back', async () => {
  const storage = stubStorage();
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  vi.stubGlobal('location', { search: '' });
  storage.set(KEY, JSON.stringify([route('r-1', { progress: { ...progress, found } })]));
  // Imported only after the stubs are in place, so that what the modules read while loading comes
  // from them.
  const { useUserRoutes } = await import('./useUserRoutes');
  const { openRoutes } = await import('./openRoutes');
  const close = openRoutes();
  // As the boat's followers do, this notes at once what the other window doesn't know.
  const unsubscribe = useUserRoutes.subscribe(({ routes, renameRoute }) => {
    // Renaming calls this subscriber again; the condition ends that, as no route is called 'r-2'
    // any more.
    if (routes.some(({ name }) => name === 'r-2')) renameRoute('r-2', 'Way home');
  });
  const storeElsewhere = (routes: object[]) => {
    const newValue = JSON.stringify(routes);
    storage.set(KEY, newValue);
    page.dispatchEvent(Object.assign(new Event('storage'), { key: KEY, newValue }));
    // Neither taking the routes over nor the renaming during it may change the stored text.
    expect(storage.get(KEY)).toBe(newValue);
    return useUserRoutes.getState().routes;
  };
  expect(storeElsewhere([route('r-1', { progress }), route('r-2')])).toMatchObject([
    { id: 'r-1', progress },
    { id: 'r-2', name: 'Way home' },
  ]);
  expect(storeElsewhere([route('r-1', { progress, waypoints: wayTo(50) })])[0]?.progress).toEqual(progress);
  // A change that begins in this window is stored again.
  useUserRoutes.getState().createRoute('New');
  expect(storage.get(KEY)).toContain('New');
  unsubscribe();
  close();
});
