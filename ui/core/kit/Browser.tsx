import { Button, CloseButton, Select, TextInput } from '@mantine/core';
import { ChevronDown, ChevronRight, Search } from 'lucide-react';
import { type ReactNode, useDeferredValue, useMemo, useRef } from 'react';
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
  /** Its state is kept under this name. */
  id: string;
  /** Over the search field: "Search country or port…". */
  placeholder: string;
  /** Of all rows alike. */
  rowPx: number;
  /** With a key of its own. */
  row: (item: T) => ReactNode;
  /** In place of an empty list. */
  none: string;
  /** A button beside the search field; gets what is typed. */
  beside?: ((text: string) => ReactNode) | undefined;
  /** Stands below the list while something is typed, and gets it with what the list shows. */
  below?: (text: string, found: readonly T[]) => ReactNode;
}

/** A long list with a search field, filters, orders and groups. After a visit elsewhere it stands as it was left. */
export function Browser<T extends object>({
  id,
  placeholder,
  rowPx,
  row,
  none,
  below,
  beside,
  ...list
}: BrowserProps<T>) {
  const t = useText();
  const browsing = useBrowsing(id);
  const shown = useDeferredValue(browsing);
  const box = useRef<HTMLDivElement>(null);
  useKeptScroll(box, browsing.top, (top) => browse(id, { top }));
  const { items, filters, orders, words } = list;
  const rows = useMemo(
    () => rowsOf({ items, filters, orders, words }, shown),
    [items, filters, orders, words, shown],
  );
  const change = (next: Partial<Browsing>) => browse(id, next);
  const found = useMemo(() => rows.flatMap((one) => ('item' in one ? [one.item] : [])), [rows]);
  const toggle = (group: string) => {
    const others = browsing.openGroups.filter((open) => open !== group);
    const wasOpen = others.length < browsing.openGroups.length;
    change({ openGroups: wasOpen ? others : [...others, group] });
  };
  const groups = rows.flatMap((one) => ('group' in one ? [one] : []));
  const isAllOpen = groups.every(({ isOpen }) => isOpen);
  const count = groups.length > 0 ? groups.reduce((sum, group) => sum + group.count, 0) : rows.length;
  const order = orderOf(list, browsing);
  const choice = (filter: Filter<T>) => (
    <FilterChoice key={filter.id} filter={filter} list={list} browsing={browsing} onChange={change} />
  );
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
        {beside?.(browsing.text)}
        {filters.filter(({ isMenu }) => isMenu).map(choice)}
      </div>
      {filters.filter(({ isMenu }) => !isMenu).map(choice)}
      <div className={styles.line}>
        <span className={kit.note}>{t(texts.count, { count, number: formatCount(count) })}</span>
        {groups.length > 0 && (
          <Button
            size="compact-sm"
            variant="subtle"
            onClick={() => change({ openGroups: isAllOpen ? [] : groups.map(({ group }) => group) })}
          >
            {t(isAllOpen ? texts.collapseAll : texts.expandAll)}
          </Button>
        )}
        {orders.length > 1 && (
          <fieldset className={styles.orders} aria-label={t(texts.order)}>
            {orders.map((one) => (
              <ChoiceChip key={one.id} chosen={one === order} onChoose={() => change({ order: one.id })}>
                {one.label}
              </ChoiceChip>
            ))}
          </fieldset>
        )}
      </div>
      {rows.length === 0 && <Empty>{none}</Empty>}
      <RowsInSight items={rows} heightPx={rowPx}>
        {(one: ListRow<T>) =>
          'group' in one ? (
            <div key={`group ${one.group}`} className={styles.group} style={{ height: rowPx }}>
              <RowButton aria-expanded={one.isOpen} onClick={() => toggle(one.group)}>
                {one.isOpen ? <ChevronDown size={16} aria-hidden /> : <ChevronRight size={16} aria-hidden />}
                <b>{one.group}</b>
                <span className={kit.note}>{formatCount(one.count)}</span>
              </RowButton>
            </div>
          ) : (
            row(one.item)
          )
        }
      </RowsInSight>
      {shown.text.trim() && below?.(shown.text, found)}
    </div>
  );
}

interface FilterChoiceProps<T> {
  filter: Filter<T>;
  list: Browsed<T>;
  browsing: Browsing;
  onChange: (change: Partial<Browsing>) => void;
}

/** Options that would leave nothing aren't offered. */
function FilterChoice<T extends object>({ filter, list, browsing, onChange }: FilterChoiceProps<T>) {
  const t = useText();
  const { id, label, options, isMenu } = filter;
  const counts = optionCounts(list, browsing, filter);
  const chosen = browsing.chosen[id];
  const offered = options.filter((option) => counts.has(option.id) || option.id === chosen);
  const choose = (option: string | null) => {
    const { [id]: _, ...others } = browsing.chosen;
    onChange({ chosen: option === null ? others : { ...others, [id]: option }, top: 0 });
  };
  const withCount = (option: (typeof options)[number]) =>
    `${option.label} (${formatCount(counts.get(option.id) ?? 0)})`;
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
