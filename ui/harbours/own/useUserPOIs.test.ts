import { beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';

const KEY = 'brivanta-user-pois';
const cove = {
  name: ' Anse de Pen Hir ',
  lat: 48.2567,
  lng: -4.6191,
  type: 'anchorage',
  descriptionFr: '',
  descriptionEn: 'Sand, open to the west\n',
} as const;

let store: typeof import('./useUserPOIs').useUserPOIs;
let undoLast: typeof import('../../core/kit/undo').undoLast;

const page = new EventTarget();

/** Loads the modules anew, as a restart or a second window does. */
async function start() {
  vi.resetModules();
  store = (await import('./useUserPOIs')).useUserPOIs;
  undoLast = (await import('../../core/kit/undo')).undoLast;
}

beforeEach(async () => {
  stubStorage();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  await start();
});

test('a place that the sailor has added is still there after a restart', async () => {
  const { id } = store.getState().createPOI(cove);
  await start();
  // `sourceGuide` is the nearest stretch of coast in the pilot guide.
  expect(store.getState().userPOIs).toMatchObject([
    { id, name: 'Anse de Pen Hir', descriptionEn: 'Sand, open to the west', sourceGuide: 'iroise' },
  ]);
});

test('the notes of a place can be changed', async () => {
  const { id } = store.getState().createPOI(cove);
  store.getState().changeNotes(id, { descriptionEn: ' Rock in the middle ', descriptionFr: '' });
  await start();
  expect(store.getState().userPOIs).toMatchObject([{ id, descriptionEn: 'Rock in the middle' }]);
});

test('places created in two windows are all kept', async () => {
  const { followOwnPlaces } = await import('./useUserPOIs');
  followOwnPlaces();
  const firstWindow = store;
  firstWindow.getState().createPOI({ ...cove, name: 'first window' });
  await start();
  store.getState().createPOI({ ...cove, name: 'second window' });
  page.dispatchEvent(Object.assign(new Event('storage'), { key: KEY, newValue: localStorage.getItem(KEY) }));
  firstWindow.getState().createPOI({ ...cove, name: 'first again' });
  await start();
  const names = store.getState().userPOIs.map(({ name }) => name);
  expect(names).toEqual(['first window', 'second window', 'first again']);
});

test('undo puts a deleted place back at its old position in the list', () => {
  const ids = ['one', 'two', 'three'].map((name) => store.getState().createPOI({ ...cove, name }).id);
  store.getState().deletePOI(ids[1] ?? '');
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(2);
  undoLast();
  expect(store.getState().userPOIs.map(({ id }) => id)).toEqual(ids);
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(3);
});
