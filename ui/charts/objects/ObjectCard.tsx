import type { ReactNode } from 'react';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import type { Place } from '../../core/map/places/place';
import styles from '../../harbours/card/card.module.css';
import { type FactRow, FactRows } from '../../harbours/card/FactRows';
import { PlaceHeader } from '../../harbours/card/PlaceHeader';
import { objectFacts as texts } from './objectTexts';
import { useChartObjects } from './useChartObjects';

/** Hydrographic offices by their two-letter agency code in S-57. */
export const OFFICES: Readonly<Record<string, string>> = { US: 'NOAA', FR: 'SHOM' };

interface ObjectCardProps {
  object: Place & { cell: string; info?: string };
  rows: readonly FactRow[];
  children?: ReactNode;
}

/** The card of a chart object, with its facts and the cell that it comes from. */
export function ObjectCard({ object, rows, children }: ObjectCardProps) {
  return (
    <>
      <PlaceHeader position={object} />
      <FactRows rows={rows} />
      {object.info && <div className={styles.notes}>{object.info}</div>}
      {children}
      <Source cell={object.cell} />
    </>
  );
}

/** The cell's name, date and hydrographic office. */
function Source({ cell }: { cell: string }) {
  const t = useText();
  const language = useContentLanguage();
  const source = useChartObjects((s) => s.objects.cells?.find(({ name }) => name === cell));
  const timeMs = Date.parse(source?.date ?? '');
  const date = Number.isNaN(timeMs)
    ? '--'
    : formatDate(timeMs, { dateStyle: 'medium', timeZone: 'UTC' }, language);
  const office = OFFICES[source?.agency ?? ''];
  return (
    <div className={kit.note}>
      {office && `${office} · `}
      {t(texts.source, { cell, date })}
    </div>
  );
}

/** Formats a value in metres: "4.2 m". False if it is unknown. */
export const metres = (value: number | undefined) => value !== undefined && `${formatNumber(value)} m`;
