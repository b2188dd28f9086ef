import { create } from 'zustand';
import { withoutAccents } from '../../../common/withoutAccents';

/** One choice of a filter. */
export interface Option {
  id: string;
  label: string;
  /** Colour of the dot before the label. */
  colour?: string;
}

export interface Filter<T> {
  id: string;
  label: string;
  options: readonly Option[];
  /** Returns the id of the option that an item belongs to. */
  optionOf: (item: T) => string;
  /** Shows the options as a menu: there are too many for chips. */
  isMenu?: boolean;
}

export interface Order<T> {
  id: string;
  label: string;
  compare: (a: T, b: T) => number;
  /** Returns the title of an item's group. Without it the list has no groups. */
  group?: (item: T) => string;
}

/** A list for a `Browser`, with the ways to filter, order and search it. */
export interface Browsed<T> {
  items: readonly T[];
  filters: readonly Filter<T>[];
  /** The first one is the default. */
  orders: readonly Order<T>[];
  /** Returns the text of an item in which the typed words are searched for. */
  searchText: (item: T) => string;
}

/** The state of a `Browser`: what the user has typed, chosen and opened. */
export interface Browsing {
  text: string;
  /** The chosen option of each filter, by the filter's id. */
  chosen: Readonly<Record<string, string>>;
  order: string | null;
  openGroups: readonly string[];
  /** Scroll position in pixels. */
  top: number;
}

const UNTOUCHED: Browsing = { text: '', chosen: {}, order: null, openGroups: [], top: 0 };

const useAllBrowsing = create<Readonly<Record<string, Browsing>>>()(() => ({}));

/** The state of a list. It is kept for the session, so that the list looks the same after another view. */
export const useBrowsing = (list: string): Browsing => useAllBrowsing((s) => s[list]) ?? UNTOUCHED;

/** Changes the state of a list. */
export const browse = (list: string, change: Partial<Browsing>) =>
  useAllBrowsing.setState(({ [list]: now = UNTOUCHED }) => ({ [list]: { ...now, ...change } }));

export type ListRow<T> = { item: T } | { group: string; count: number; isOpen: boolean };

/** Removes accents and punctuation, so that "acores" matches "Açores". */
const normalise = (text: string) => withoutAccents(text).replace(/[^\p{L}\p{N}]+/gu, ' ');

/** Cache: normalising thousands of texts takes longer than searching them. */
const normalisedTexts = new WeakMap<object, string>();

function hasWords<T extends object>(
  item: T,
  typedWords: readonly string[],
  searchText: (item: T) => string,
): boolean {
  const text = normalisedTexts.get(item) ?? normalise(searchText(item));
  normalisedTexts.set(item, text);
  return typedWords.every((word) => text.includes(word));
}

/** The items that match the typed text and the filters, except the filter with the id `ignoredFilter`. */
export function matching<T extends object>(
  { items, filters, searchText }: Browsed<T>,
  { text, chosen }: Browsing,
  ignoredFilter?: string,
): readonly T[] {
  const typedWords = normalise(text).split(' ').filter(Boolean);
  const activeFilters = filters.filter(({ id }) => id !== ignoredFilter && chosen[id] !== undefined);
  if (typedWords.length === 0 && activeFilters.length === 0) return items;
  return items.filter(
    (item) =>
      activeFilters.every(({ id, optionOf }) => optionOf(item) === chosen[id]) &&
      hasWords(item, typedWords, searchText),
  );
}

/** How many items each option of a filter would match, given the typed text and the other filters. */
export function optionCounts<T extends object>(
  list: Browsed<T>,
  browsing: Browsing,
  filter: Filter<T>,
): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const item of matching(list, browsing, filter.id)) {
    const option = filter.optionOf(item);
    counts.set(option, (counts.get(option) ?? 0) + 1);
  }
  return counts;
}

/** The chosen order, or the default one. */
export const orderOf = <T>({ orders }: Browsed<T>, { order }: Browsing) =>
  orders.find(({ id }) => id === order) ?? orders[0];

/** Cache of the last sorted list of each order, because sorting thousands of items at each keystroke would be slow. */
const sortedLists = new WeakMap<object, { items: readonly object[]; sorted: readonly object[] }>();

function sortItems<T extends object>(items: readonly T[], order: Order<T>): readonly T[] {
  const cached = sortedLists.get(order);
  if (cached?.items === items) return cached.sorted as readonly T[];
  const sorted = [...items].sort(order.compare);
  sortedLists.set(order, { items, sorted });
  return sorted;
}

/**
 * The rows of the list: group heads, and the items of open groups. There are no groups while something is typed, or if
 * all items belong to one.
 */
export function rowsOf<T extends object>(list: Browsed<T>, browsing: Browsing): ListRow<T>[] {
  const order = orderOf(list, browsing);
  const items = matching({ ...list, items: order ? sortItems(list.items, order) : list.items }, browsing);
  const groupOf = order?.group;
  const groups = new Map<string, T[]>();
  if (groupOf && !browsing.text.trim()) {
    for (const item of items) {
      const group = groupOf(item);
      const members = groups.get(group);
      if (members) members.push(item);
      else groups.set(group, [item]);
    }
  }
  if (groups.size < 2) return items.map((item) => ({ item }));
  return [...groups].flatMap(([group, members]): ListRow<T>[] => {
    const isOpen = browsing.openGroups.includes(group);
    const head = { group, count: members.length, isOpen };
    return isOpen ? [head, ...members.map((item) => ({ item }))] : [head];
  });
}
