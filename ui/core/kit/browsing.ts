import { create } from 'zustand';
import { withoutAccents } from '../../../common/withoutAccents';

/** One of the things that a list can be narrowed down to. */
export interface Option {
  id: string;
  label: string;
  /** A colour of its scale. */
  colour?: string;
}

export interface Filter<T> {
  id: string;
  label: string;
  options: readonly Option[];
  of: (item: T) => string;
  /** Too many for chips. */
  isMenu?: boolean;
}

export interface Order<T> {
  id: string;
  label: string;
  compare: (a: T, b: T) => number;
  /** Title of the group that an item stands in. Without it the list has no groups. */
  group?: (item: T) => string;
}

/** A list to browse: how it is narrowed down, ordered and searched. */
export interface Browsed<T> {
  items: readonly T[];
  filters: readonly Filter<T>[];
  /** The first one serves until another is chosen. */
  orders: readonly Order<T>[];
  /** What typed words are looked for in. */
  words: (item: T) => string;
}

/** What the sailor has chosen in a list. */
export interface Browsing {
  text: string;
  /** By the filter's id. */
  chosen: Readonly<Record<string, string>>;
  order: string | null;
  openGroups: readonly string[];
  /** How far it is scrolled, in pixels. */
  top: number;
}

const UNTOUCHED: Browsing = { text: '', chosen: {}, order: null, openGroups: [], top: 0 };

const useAllBrowsing = create<Readonly<Record<string, Browsing>>>()(() => ({}));

/** The state of a list, by its name. It outlives the view, so that the list stands as it was left. */
export const useBrowsing = (list: string): Browsing => useAllBrowsing((s) => s[list]) ?? UNTOUCHED;

export const browse = (list: string, change: Partial<Browsing>) =>
  useAllBrowsing.setState(({ [list]: now = UNTOUCHED }) => ({ [list]: { ...now, ...change } }));

export type ListRow<T> = { item: T } | { group: string; count: number; isOpen: boolean };

/** Letters and figures without accents, so that "acores" finds "Açores". */
const plain = (text: string) => withoutAccents(text).replace(/[^\p{L}\p{N}]+/gu, ' ');

/** Folding thousands of names takes longer than looking through them. */
const folded = new WeakMap<object, string>();

function has<T extends object>(item: T, typed: readonly string[], words: (item: T) => string): boolean {
  const text = folded.get(item) ?? plain(words(item));
  folded.set(item, text);
  return typed.every((word) => text.includes(word));
}

/** What the choices leave of a list. `but` names a filter that doesn't count. */
export function matching<T extends object>(
  { items, filters, words }: Browsed<T>,
  { text, chosen }: Browsing,
  but?: string,
): readonly T[] {
  const typed = plain(text).split(' ').filter(Boolean);
  const active = filters.filter(({ id }) => id !== but && chosen[id] !== undefined);
  if (typed.length === 0 && active.length === 0) return items;
  return items.filter(
    (item) => active.every(({ id, of }) => of(item) === chosen[id]) && has(item, typed, words),
  );
}

/** How many items each option of a filter would leave. */
export function optionCounts<T extends object>(
  list: Browsed<T>,
  browsing: Browsing,
  filter: Filter<T>,
): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const item of matching(list, browsing, filter.id)) {
    const option = filter.of(item);
    counts.set(option, (counts.get(option) ?? 0) + 1);
  }
  return counts;
}

export const orderOf = <T>({ orders }: Browsed<T>, { order }: Browsing) =>
  orders.find(({ id }) => id === order) ?? orders[0];

/** Sorting thousands of names takes longer than looking through them, too. An order belongs to one list of items. */
const sorted = new WeakMap<object, { items: readonly object[]; inOrder: readonly object[] }>();

function inOrder<T extends object>(items: readonly T[], order: Order<T>): readonly T[] {
  const known = sorted.get(order);
  if (known?.items === items) return known.inOrder as readonly T[];
  const now = [...items].sort(order.compare);
  sorted.set(order, { items, inOrder: now });
  return now;
}

/** The list's rows. Groups stand folded until they are opened; typed words, and a single group, need none. */
export function rowsOf<T extends object>(list: Browsed<T>, browsing: Browsing): ListRow<T>[] {
  const order = orderOf(list, browsing);
  const items = matching({ ...list, items: order ? inOrder(list.items, order) : list.items }, browsing);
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
