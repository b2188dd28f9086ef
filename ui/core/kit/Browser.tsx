/*
 * Draws a searchable list whose search text, chosen filters, order, open groups and scroll
 * position are kept under `id` instead of in these components. `useBrowsing` reads that state and
 * `browse` takes partial changes to it, so the fields, chips and group headings report a change
 * and are redrawn from the result. `rowsOf` turns the items and the state into one flat list of
 * group headings and items, which feeds the rows, the count and the view below. The fields use the
 * current state, while the rows follow a deferred copy and may briefly lag behind.
 */
import { Button, CloseButton, Select, TextInput } from '@mantine/core';
import { ChevronDown, ChevronRight, Search } from 'lucide-react';
import { type ReactNode, useDeferredValue, useMemo, useRef } from 'react';
import { withoutKey } from '../../../common/withoutKey';
import { formatCount } from '../i18n/format';
import { useText } from '../i18n/texts';
import styles from './browser.module.css';
import {
  type Browsed,
  type Browsing,
  browse,
  type Filter,
  type ListRow,
  optionCounts,
  orderOf,
  rowsOf,
  useBrowsing,
} from './browsing';
import kit from './kit.module.css';
import { browser as texts } from './kitTexts';
import { RowButton } from './lists';
import { Empty } from './phases';
import { RowsInSight } from './RowsInSight';
import { ChoiceChip } from './signals';
import { useKeptScroll } from './useKeptScroll';

interface BrowserProps<T> extends Browsed<T> {
  /** Key under which the list's search text, filters and scroll position are kept. */
  id: string;
  /** Label of the search field: "Search country or port…". */
  placeholder: string;
  /** Height of each row. */
  rowPx: number;
  /** Draws a row. Its element needs a `key`. */
  row: (item: T) => ReactNode;
  /** Shown when nothing matches. */
  emptyText: string;
  /** Draws a button beside the search field; gets the text in the field. */
  besideSearch?: ((text: string) => ReactNode) | undefined;
  /** Draws a view below the list while the search field has text; gets that text and the items shown. */
  below?: (text: string, shownItems: readonly T[]) => ReactNode;
}

/** A long list with a search field, filters, orders and groups. Its state is kept while another view is shown. */
export function Browser<T extends object>({
  id,
  placeholder,
  rowPx,
  row,
  emptyText,
  below,
  besideSearch,
  ...list
}: BrowserProps<T>) {
  const t = useText();
  const browsing = useBrowsing(id);
  // Rows are computed from this copy, so that typing stays fluent in a long list: React first
  // renders the field with the new text, then the rows.
  const deferredBrowsing = useDeferredValue(browsing);
  const box = useRef<HTMLDivElement>(null);
  useKeptScroll(box, browsing.top, (top) => browse(id, { top }));
  const { items, filters, orders, searchText } = list;
  // `list` is a new object on every render, so its parts are the dependencies; with `list` itself
  // the rows would be recomputed each time. Callers gain from this only if they pass stable arrays
  // and functions.
  const rows = useMemo(
    () => rowsOf({ items, filters, orders, searchText }, deferredBrowsing),
    [items, filters, orders, searchText, deferredBrowsing],
  );
  // Drops the group headings: a heading followed by items a and b gives [a, b].
  const shownItems = useMemo(
    () => rows.flatMap((listRow) => ('item' in listRow ? [listRow.item] : [])),
    [rows],
  );
  const change = (next: Partial<Browsing>) => browse(id, next);
  const filterChoice = (filter: Filter<T>) => (
    <FilterChoice key={filter.id} filter={filter} list={list} browsing={browsing} onChange={change} />
  );
  // `besideSearch` gets the text as typed, but `below` gets the deferred text, so that it matches
  // `shownItems`. Text of only spaces doesn't show `below`.
  return (
    <div ref={box} className={styles.browser}>
      <div className={styles.fields}>
        <TextInput
          aria-label={placeholder}
          placeholder={placeholder}
          leftSection={<Search size={16} aria-hidden />}
          rightSection={
            browsing.text && <CloseButton aria-label={t(texts.clear)} onClick={() => change({ text: '' })} />
          }
          value={browsing.text}
          onChange={(event) => change({ text: event.currentTarget.value })}
        />
        {besideSearch?.(browsing.text)}
        {filters.filter(({ isMenu }) => isMenu).map(filterChoice)}
      </div>
      {filters.filter(({ isMenu }) => !isMenu).map(filterChoice)}
      <CountAndOrder list={list} rows={rows} browsing={browsing} onChange={change} />
      {rows.length === 0 && <Empty>{emptyText}</Empty>}
      <RowsInSight items={rows} heightPx={rowPx}>
        {(listRow: ListRow<T>) =>
          'group' in listRow ? (
            <GroupRow
              key={`group ${listRow.group}`}
              row={listRow}
              heightPx={rowPx}
              onToggle={() => change({ openGroups: toggled(browsing.openGroups, listRow.group) })}
            />
          ) : (
            row(listRow.item)
          )
        }
      </RowsInSight>
      {deferredBrowsing.text.trim() && below?.(deferredBrowsing.text, shownItems)}
    </div>
  );
}

/** Removes an entry from a list, or adds it if it is missing. */
const toggled = (entries: readonly string[], entry: string) =>
  entries.includes(entry) ? entries.filter((other) => other !== entry) : [...entries, entry];

interface CountAndOrderProps<T> {
  list: Browsed<T>;
  /**
   * Computed from the deferred state, so they can be one step behind `browsing`.
   */
  rows: readonly ListRow<T>[];
  browsing: Browsing;
  onChange: (change: Partial<Browsing>) => void;
}

/** The line above the rows: the number of entries, a button that opens or folds all groups, and the orders. */
function CountAndOrder<T extends object>({ list, rows, browsing, onChange }: CountAndOrderProps<T>) {
  const t = useText();
  const groups = rows.flatMap((row) => ('group' in row ? [row] : []));
  // Also true without groups, but then the button that uses it isn't drawn.
  const areAllOpen = groups.every(({ isOpen }) => isOpen);
  // With groups, the sizes that the headings carry are added up, because `rows` also contains the
  // headings themselves: groups of 3 and 4 entries give 7. Without groups each row is one entry.
  const count = groups.length > 0 ? groups.reduce((sum, group) => sum + group.count, 0) : rows.length;
  // Compared by identity with the entries of `list.orders` below, so a chip is marked only if this
  // is the same object.
  const currentOrder = orderOf(list, browsing);
  return (
    <div className={styles.line}>
      <span className={kit.note}>{t(texts.count, { count, number: formatCount(count) })}</span>
      {groups.length > 0 && (
        <Button
          size="compact-sm"
          variant="subtle"
          onClick={() => onChange({ openGroups: areAllOpen ? [] : groups.map(({ group }) => group) })}
        >
          {t(areAllOpen ? texts.collapseAll : texts.expandAll)}
        </Button>
      )}
      {list.orders.length > 1 && (
        <fieldset className={styles.orders} aria-label={t(texts.order)}>
          {list.orders.map((order) => (
            <ChoiceChip
              key={order.id}
              chosen={order === currentOrder}
              onChoose={() => onChange({ order: order.id })}
            >
              {order.label}
            </ChoiceChip>
          ))}
        </fieldset>
      )}
    </div>
  );
}

interface GroupRowProps {
  /**
   * `never` stands in for the item type, which a heading doesn't use, so `GroupRow` needs no type
   * parameter.
   */
  row: Extract<ListRow<never>, { group: string }>;
  /**
   * The same height that `RowsInSight` is given for its rows, so a heading takes up as much space
   * as an item.
   */
  heightPx: number;
  onToggle: () => void;
}

const GroupRow = ({ row: { group, count, isOpen }, heightPx, onToggle }: GroupRowProps) => (
  <div className={styles.group} style={{ height: heightPx }}>
    <RowButton aria-expanded={isOpen} onClick={onToggle}>
      {isOpen ? <ChevronDown size={16} aria-hidden /> : <ChevronRight size={16} aria-hidden />}
      <b>{group}</b>
      <span className={kit.note}>{formatCount(count)}</span>
    </RowButton>
  </div>
);

interface FilterChoiceProps<T> {
  filter: Filter<T>;
  list: Browsed<T>;
  browsing: Browsing;
  onChange: (change: Partial<Browsing>) => void;
}

/** A filter as a row of chips or, with `isMenu`, as a menu. Options without any match aren't offered. */
function FilterChoice<T extends object>({ filter, list, browsing, onChange }: FilterChoiceProps<T>) {
  const t = useText();
  const { id, label, options, isMenu } = filter;
  // Has no entry for an option without matches, hence the `has` and the `?? 0` below.
  const counts = optionCounts(list, browsing, filter);
  const chosen = browsing.chosen[id];
  // The chosen option stays even when nothing matches it, shown with (0), so that the user can see
  // and undo the choice.
  const offered = options.filter((option) => counts.has(option.id) || option.id === chosen);
  const choose = (option: string | null) => {
    // No choice is stored as a missing key, not as null: clearing `b` in { a: 'x', b: 'y' } leaves
    // { a: 'x' }. The other filters' choices are carried over in both cases.
    const chosenOptions =
      option === null ? withoutKey(browsing.chosen, id) : { ...browsing.chosen, [id]: option };
    // Another choice gives other rows, so the old scroll position no longer fits.
    onChange({ chosen: chosenOptions, top: 0 });
  };
  const withCount = (option: (typeof options)[number]) =>
    `${option.label} (${formatCount(counts.get(option.id) ?? 0)})`;
  // A single option leaves nothing to choose. With a choice made, the filter stays, or it couldn't
  // be cleared.
  if (offered.length < 2 && chosen === undefined) return null;
  if (isMenu)
    return (
      <Select
        aria-label={label}
        placeholder={label}
        searchable
        clearable
        data={offered.map((option) => ({ value: option.id, label: withCount(option) }))}
        value={chosen ?? null}
        onChange={choose}
      />
    );
  // Choosing the marked chip again clears the filter, just as the first chip does.
  return (
    <fieldset className={styles.chips} aria-label={label}>
      <ChoiceChip chosen={chosen === undefined} onChoose={() => choose(null)}>
        {t(texts.all)}
      </ChoiceChip>
      {offered.map((option) => (
        <ChoiceChip
          key={option.id}
          chosen={option.id === chosen}
          onChoose={() => choose(option.id === chosen ? null : option.id)}
        >
          {option.colour && <span className={styles.dot} style={{ background: option.colour }} />}
          {withCount(option)}
        </ChoiceChip>
      ))}
    </fieldset>
  );
}
