import type { ReactNode } from 'react';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import type { Place } from '../../core/map/places/place';
import styles from '../../harbours/card/card.module.css';
import { type FactRow, FactRows } from '../../harbours/card/FactRows';
import { Where } from '../../harbours/card/Where';
import { objectFacts as texts } from './objectTexts';
import { useChartObjects } from './useChartObjects';

/** The hydrographic offices by the letters that their cells begin with. */
export const OFFICES: Readonly<Record<string, string>> = { US: 'NOAA', FR: 'SHOM' };

interface ObjectCardProps {
  object: Place & { cell: string; info?: string };
  rows: readonly FactRow[];
  children?: ReactNode;
}

/** What a chart cell says of something, and which cell that is. */
export function ObjectCard({ object, rows, children }: ObjectCardProps) {
  return (
    <>
      <Where at={object} />
      <FactRows rows={rows} />
      {object.info && <div className={styles.notes}>{object.info}</div>}
      {children}
      <Source cell={object.cell} />
    </>
  );
}

function Source({ cell }: { cell: string }) {
  const t = useText();
  const language = useContentLanguage();
  const source = useChartObjects((s) => s.objects.cells?.find(({ name }) => name === cell));
  const time = Date.parse(source?.date ?? '');
  const date = Number.isNaN(time)
    ? '--'
    : formatDate(time, { dateStyle: 'medium', timeZone: 'UTC' }, language);
  const office = OFFICES[source?.agency ?? ''];
  return (
    <div className={kit.note}>
      {office && `${office} · `}
      {t(texts.source, { cell, date })}
    </div>
  );
}

/** "4.2 m"; nothing for what isn't known. */
export const metres = (value: number | undefined) => value !== undefined && `${formatNumber(value)} m`;
