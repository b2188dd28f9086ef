/*
 * Checks which rows a list shows for a given browsing state, and how the options of a filter are
 * counted. Each case changes only part of an untouched state, over the same four ports.
 */
import { expect, test } from 'vitest';
import { type Browsed, type Browsing, optionCounts, rowsOf } from './browsing';

interface Port {
  name: string;
  sea: string;
  kind: string;
}

const ports: Port[] = [
  { name: 'Angra do Heroísmo', sea: 'Atlantic', kind: 'marina' },
  { name: 'Horta', sea: 'Atlantic', kind: 'marina' },
  { name: 'Çeşme', sea: 'Aegean', kind: 'port' },
  { name: 'Brest', sea: 'Atlantic', kind: 'port' },
];

/**
 * The order by sea comes first and is therefore the default. It is also the only one with groups.
 */
const list: Browsed<Port> = {
  items: ports,
  filters: [
    { id: 'sea', label: 'Sea', options: [], optionOf: ({ sea }) => sea },
    { id: 'kind', label: 'Kind', options: [], optionOf: ({ kind }) => kind },
  ],
  orders: [
    { id: 'sea', label: 'Sea', compare: (a, b) => (a.sea < b.sea ? -1 : 1), group: ({ sea }) => sea },
    { id: 'name', label: 'Name', compare: (a, b) => (a.name < b.name ? -1 : 1) },
  ],
  // Joins both fields, so that one search can match a word of the sea and a word of the name.
  searchText: ({ name, sea }) => `${name} ${sea}`,
};
const untouched: Browsing = { text: '', chosen: {}, order: null, openGroups: [], top: 0 };

test.each<{ why: string; browsing: Partial<Browsing>; rows: string[] }>([
  { why: 'shows folded groups at first', browsing: {}, rows: ['Aegean (1)', 'Atlantic (3)'] },
  {
    why: 'shows the items of an open group',
    browsing: { openGroups: ['Aegean'] },
    rows: ['Aegean (1)', 'Çeşme', 'Atlantic (3)'],
  },
  { why: 'ignores accents, and has no groups for a search', browsing: { text: 'cesme ' }, rows: ['Çeşme'] },
  {
    why: 'finds words in any order',
    browsing: { text: 'ATLANTIC heroismo' },
    rows: ['Angra do Heroísmo'],
  },
  {
    why: 'has no groups if all items belong to the same one',
    browsing: { chosen: { kind: 'marina' } },
    rows: ['Angra do Heroísmo', 'Horta'],
  },
  {
    why: 'is empty if nothing matches all filters',
    browsing: { chosen: { sea: 'Aegean', kind: 'marina' } },
    rows: [],
  },
])('the list $why', ({ browsing, rows }) => {
  // Flattens both kinds of row to text: a group head becomes "Atlantic (3)", an item its name.
  const listedRows = rowsOf(list, { ...untouched, ...browsing }).map((row) =>
    'group' in row ? `${row.group} (${row.count})` : row.item.name,
  );
  expect(listedRows).toEqual(rows);
});

test('the counts of a filter’s options ignore what is chosen in that filter', () => {
  const kind = list.filters[1];
  // The sea still applies and leaves three ports. The chosen "port" is ignored, so the two marinas
  // are counted as well. They come first because the map keeps the order in which options are
  // first met.
  const chosen = { sea: 'Atlantic', kind: 'port' };
  expect(kind && [...optionCounts(list, { ...untouched, chosen }, kind)]).toEqual([
    ['marina', 2],
    ['port', 1],
  ]);
});
