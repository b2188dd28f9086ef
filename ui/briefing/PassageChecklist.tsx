/*
 * Shows the items it is given against the ticks stored under the route's id. A press on a line
 * toggles the tick in the store, the subscription in the list renders again, and the counts, the
 * bar and the lines follow from there. No tick is held in the components themselves.
 */
import { Button, Progress } from '@mantine/core';
import { Square, SquareCheckBig } from 'lucide-react';
import { formatDate, formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Fold } from '../core/kit/Fold';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import styles from './briefing.module.css';
import { checklistTexts as texts } from './briefingTexts';
import { CHECKLIST_CATEGORIES, type PassageChecklistItem } from './checklist';
import { type Ticks, useTicks } from './useTicks';

/**
 * One shared object for routes without ticks, so that lookups by item id work without a null
 * check.
 */
const NO_TICKS: Ticks = {};

interface PassageChecklistProps {
  routeId: string;
  items: readonly PassageChecklistItem[];
  /** Duration of the passage. */
  hours: number;
}

/** The checklist with a progress bar, folded by category. Ticks are kept for each route. */
export function PassageChecklist({ routeId, items, hours }: PassageChecklistProps) {
  const t = useText();
  // The fallback stands outside the selector, which so returns the stored value itself. A new
  // object made inside it would look like a change to the store each time.
  const ticks = useTicks((s) => s.byRoute[routeId]) ?? NO_TICKS;
  const { clear } = useTicks.getState();
  // Counts over the given items, not over the stored ticks. A tick for an item that the list no
  // longer has therefore can't raise the count above the total.
  const tickedIn = (list: readonly PassageChecklistItem[]) => list.filter(({ id }) => ticks[id]).length;
  const done = tickedIn(items);
  // With no items the bar gets 0 instead of the NaN of 0 / 0. With 3 of 12 done it gets 25.
  const total = items.length;
  return (
    <Section title={t(texts.title)} note={`${done}/${total}`}>
      <p className={kit.note}>
        {t(texts.duration, {
          hours: Math.round(hours),
          count: hours / 24,
          days: formatNumber(hours / 24, 1),
        })}
      </p>
      <Progress value={total && (100 * done) / total} color="green" size={6} aria-label={t(texts.title)} />
      {CHECKLIST_CATEGORIES.map((category) => {
        const categoryItems = items.filter((item) => item.category === category);
        // A category without items gets no fold, so there is no "0/0" heading.
        if (categoryItems.length === 0) return null;
        const head = (
          <span className={styles.category}>
            <b>{t(texts[category])}</b> {tickedIn(categoryItems)}/{categoryItems.length}
          </span>
        );
        return (
          <Fold key={category} head={head}>
            {categoryItems.map((item) => (
              <Item key={item.id} item={item} routeId={routeId} tickedAt={ticks[item.id]} />
            ))}
          </Fold>
        );
      })}
      {done > 0 && (
        <Button size="xs" mt={8} onClick={() => clear(routeId)}>
          {t(texts.startAnew)}
        </Button>
      )}
    </Section>
  );
}

interface ItemProps {
  item: PassageChecklistItem;
  routeId: string;
  /**
   * Time of the tick in milliseconds, undefined if the item isn't ticked.
   */
  tickedAt: number | undefined;
}

/**
 * The date of a tick depends on the calendar day in local time, not on its age: one set at 23:50
 * shows its date when rendered at 00:10, while one from 00:10 shows none at 23:50.
 */
function Item({ item: { id, label, detail }, routeId, tickedAt }: ItemProps) {
  const t = useText();
  const Icon = tickedAt ? SquareCheckBig : Square;
  // An older tick shows its date: it may be from an earlier passage.
  const isOfToday = tickedAt !== undefined && new Date(tickedAt).toDateString() === new Date().toDateString();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a press anywhere on the line ticks it
    <button
      type="button"
      role="checkbox"
      aria-checked={tickedAt !== undefined}
      className={styles.item}
      onClick={() => useTicks.getState().toggle(routeId, id)}
    >
      <Icon size={16} aria-hidden />
      <span>
        <span className={styles.label}>
          {t(label)}
          {detail && ` (${t(detail.text, detail.values)})`}
        </span>{' '}
        {tickedAt !== undefined && !isOfToday && (
          <span className={kit.note}>
            {t(texts.tickedOn, { day: formatDate(tickedAt, { day: 'numeric', month: 'short' }) })}
          </span>
        )}
      </span>
    </button>
  );
}
