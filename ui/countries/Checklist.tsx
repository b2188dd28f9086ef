/*
 * Shows a country's clearance items as checkboxes grouped by category, with a count of the ticks.
 * The items are built from the country at each render, while the ticks come from the saved record
 * in the `useClearances` store. A tick goes through `toggleChecklistItem` to that store, and the
 * changed record renders the list again. The time of the record's last change decides whether the
 * ticks belong to an earlier visit; then a warning with a reset button replaces the date and the
 * reset icon.
 */
import { Button, Checkbox } from '@mantine/core';
import { RotateCcw } from 'lucide-react';
import { HOUR_MS } from '../../common/utcTime';
import { formatDate } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Chip, Notice } from '../core/kit/signals';
import { useNow } from '../core/kit/useNow';
import { buildClearanceChecklist, type ClearanceCategory, type ClearanceCountry } from './clearance';
import styles from './countries.module.css';
import { categories, checklist as texts } from './countryTexts';
import { isFromEarlierVisit, resetChecklist, toggleChecklistItem, useClearances } from './useClearances';

/** The pre-arrival checklist of a country. Ticks are saved. */
export function Checklist({ country }: { country: ClearanceCountry }) {
  const t = useText();
  const language = useContentLanguage();
  const record = useClearances((s) => s.checklists[country.id]);
  const now = useNow(HOUR_MS);
  const items = buildClearanceChecklist(country);
  // A country without a saved record has no ticks.
  const isTicked = (id: string) => record?.ticked.includes(id) ?? false;
  // Counts the current items that are ticked rather than the length of `record.ticked`, so a saved
  // id that the list doesn't contain can't push the count above the total.
  const ticked = items.filter(({ id }) => isTicked(id)).length;
  // A record whose ticks were all removed is never called outdated, as there would be nothing to
  // reset.
  const isEarlier = record !== undefined && ticked > 0 && isFromEarlierVisit(record.lastModified, now);
  // A full list from an earlier visit, such as 9/9, doesn't turn the chip green: those ticks say
  // nothing about this arrival.
  const isDone = ticked === items.length && !isEarlier;
  // The year is included just for an earlier visit, where day and month alone could be mistaken
  // for a recent date.
  const date =
    record &&
    formatDate(
      Date.parse(record.lastModified),
      { day: 'numeric', month: 'long', year: isEarlier ? 'numeric' : undefined },
      language,
    );
  const reset = () => resetChecklist(country.id, texts.wasReset);
  return (
    <Section
      title={t(texts.title)}
      note={
        <span className={styles.badge}>
          {date && ticked > 0 && !isEarlier && t(texts.tickedOn, { date })}
          <Chip signal={isDone ? 'good' : undefined}>
            {ticked}/{items.length}
          </Chip>
          {record && !isEarlier && <IconButton icon={RotateCcw} label={t(texts.reset)} onClick={reset} />}
        </span>
      }
    >
      {isEarlier && date && (
        <Notice signal="warn" action={<Button onClick={reset}>{t(texts.reset)}</Button>}>
          {t(texts.earlier, { date })}
        </Notice>
      )}
      {country.isSchengen && (
        <div className={kit.note}>{t(country.isEu ? texts.fromOutside : texts.customsRemain)}</div>
      )}
      <div className={styles.checklist}>
        {(Object.keys(categories) as ClearanceCategory[]).map((category) => (
          <fieldset key={category}>
            <legend>{t(categories[category])}</legend>
            {items
              .filter((item) => item.category === category)
              .map(({ id, label, notes }) => (
                <Checkbox
                  key={id}
                  label={t(label)}
                  description={notes && t(notes)}
                  checked={isTicked(id)}
                  onChange={() => toggleChecklistItem(country.id, id)}
                />
              ))}
            {category === 'documents' && (
              <span className={kit.note}>
                {t(texts.sometimes, {
                  documents: country.documents
                    .filter(({ required }) => !required)
                    .map(({ name }) => t(name))
                    .join(', '),
                })}
              </span>
            )}
          </fieldset>
        ))}
      </div>
    </Section>
  );
}
