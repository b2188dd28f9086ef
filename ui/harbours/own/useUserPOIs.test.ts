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

test('a place of one’s own is there again after a restart', async () => {
  const { id } = store.getState().createPOI(cove);
  await start();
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

test('what two windows add is kept, whichever writes last', async () => {
  const { followOwnPlaces } = await import('./useUserPOIs');
  followOwnPlaces();
  const here = store;
  here.getState().createPOI({ ...cove, name: 'here' });
  await start();
  store.getState().createPOI({ ...cove, name: 'there' });
  page.dispatchEvent(Object.assign(new Event('storage'), { key: KEY, newValue: localStorage.getItem(KEY) }));
  here.getState().createPOI({ ...cove, name: 'here again' });
  await start();
  expect(store.getState().userPOIs.map(({ name }) => name)).toEqual(['here', 'there', 'here again']);
});

test('a deleted place comes back where it stood', () => {
  const ids = ['one', 'two', 'three'].map((name) => store.getState().createPOI({ ...cove, name }).id);
  store.getState().deletePOI(ids[1] ?? '');
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(2);
  undoLast();
  expect(store.getState().userPOIs.map(({ id }) => id)).toEqual(ids);
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(3);
});
