import { Button } from '@mantine/core';
import { useEffect, useState } from 'react';
import { formatDate, formatWithUnit } from '../../../core/i18n/format';
import { useText } from '../../../core/i18n/texts';
import { Browser } from '../../../core/kit/Browser';
import kit from '../../../core/kit/kit.module.css';
import { RowButton } from '../../../core/kit/lists';
import { Panel } from '../../../core/kit/Panel';
import { Failed, Waiting } from '../../../core/kit/phases';
import { Notice } from '../../../core/kit/signals';
import styles from '../../routing.module.css';
import type { Polar } from '../polar';
import { polarPanel, orcPicker as texts } from '../polarTexts';
import type { OrcCatalogEntry } from './orcCatalog';
import { orcPolar, useOrcCatalog } from './useOrcCatalog';

const ROW_PX = 48;
const wordsOf = ({ type, builder, name, sailnumber }: OrcCatalogEntry) =>
  `${type} ${builder} ${name} ${sailnumber}`;

interface OrcCatalogPickerProps {
  onSelect: (polar: Polar) => void;
  onClose: () => void;
}

/** Lets the sailor find the boat in the catalogue of racing certificates. */
export function OrcCatalogPicker({ onSelect, onClose }: OrcCatalogPickerProps) {
  const t = useText();
  const { catalog, phase, failure, open, fetchOrcCatalog } = useOrcCatalog();
  const [unreadable, setUnreadable] = useState<string | null>(null);
  useEffect(() => void open(), [open]);

  async function choose({ index, name }: OrcCatalogEntry) {
    const polar = await orcPolar(index);
    setUnreadable(polar ? null : name);
    if (polar) onSelect(polar);
  }

  const isFetching = phase === 'fetching';
  return (
    <Panel title={t(polarPanel.orcCatalog)} onClose={onClose}>
      <div className={styles.stack}>
        {phase === 'failed' && (
          <Failed title={t(texts.failed)} onRetry={fetchOrcCatalog}>
            {t(failure)}
          </Failed>
        )}
        {phase === 'opening' && <Waiting lines={1}>{t(texts.opening)}</Waiting>}
        {isFetching && <Waiting>{t(texts.orcLoading)}</Waiting>}
        {!catalog && phase === 'idle' && (
          <Button variant="filled" onClick={fetchOrcCatalog}>
            {t(texts.orcLoad)}
          </Button>
        )}
        {unreadable !== null && <Notice signal="warn">{t(texts.unreadable, { name: unreadable })}</Notice>}
        {catalog && (
          <>
            <span className={kit.note}>{t(texts.racing)}</span>
            <div className={styles.chips}>
              <span className={kit.note}>
                {t(texts.fetched, {
                  date: formatDate(catalog.fetchedAt, { day: 'numeric', month: 'short', year: 'numeric' }),
                })}
              </span>
              <Button size="xs" disabled={isFetching} onClick={fetchOrcCatalog}>
                {t(texts.anew)}
              </Button>
            </div>
            <div className={styles.catalogue}>
              <Browser
                id="orcCatalog"
                items={catalog.entries}
                filters={[]}
                orders={[]}
                searchText={wordsOf}
                placeholder={t(texts.orcSearch)}
                emptyText={t(texts.none)}
                rowPx={ROW_PX}
                row={(entry) => (
                  <div key={entry.index} style={{ height: ROW_PX }}>
                    <RowButton onClick={() => void choose(entry)}>
                      <Boat entry={entry} />
                    </RowButton>
                  </div>
                )}
              />
            </div>
          </>
        )}
      </div>
    </Panel>
  );
}

function Boat({ entry: { type, loa, builder, year, name } }: { entry: OrcCatalogEntry }) {
  const yard = [builder, year > 0 && `(${year})`].filter(Boolean).join(' ');
  return (
    <span className={styles.boat}>
      <span>
        <b>{type || name}</b>
        {loa > 0 && ` ${formatWithUnit(loa, 'm', 1)}`}
      </span>
      <span className={kit.note}>{[yard, name].filter(Boolean).join(' — ')}</span>
    </span>
  );
}
