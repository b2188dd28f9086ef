import { Button, FileButton, Select } from '@mantine/core';
import { FileUp } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { confirmed } from '../../core/kit/questions';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { CHOICES } from '../../core/kit/theme';
import styles from '../routing.module.css';
import { polars as texts } from '../texts';
import type { Polar } from './polar';
import { polarDoubt } from './polarDoubt';
import { importPolarText, parseGridPolar } from './polarText';
import { usePolarSelection } from './usePolarSelection';

const FILE_END = /\.(csv|txt|pol)$/i;

/** Chooses the boat that everything reckons with. */
export function PolarSelector() {
  const t = useText();
  const allPolars = usePolarSelection((s) => s.allPolars);
  const selectedIndex = usePolarSelection((s) => s.selectedIndex);
  const { selectPolar, importPolarCsv, importOrcPolar } = usePolarSelection.getState();
  const [unreadable, setUnreadable] = useState<string | null>(null);
  const resetFile = useRef<() => void>(null);

  /** Everything reckons with it, so what no boat does is asked about first. */
  async function isWanted(polar: Polar): Promise<boolean> {
    const doubt = polarDoubt(polar);
    if (!doubt) return true;
    const { about, ...values } = doubt;
    return confirmed({
      title: t(texts.doubtful, { name: polar.name }),
      body: t(texts[about], values),
      action: t(texts.useAnyway),
      refusal: t(texts.leaveOut),
    });
  }

  async function importFile(file: File | null) {
    if (!file) return;
    resetFile.current?.(); // the same file can be chosen again
    const text = await file.text();
    const name = file.name.replace(FILE_END, '');
    const isPol = /\.pol$/i.test(file.name);
    const polar = isPol ? importPolarText(text, name) : parseGridPolar(text, name);
    setUnreadable(polar ? null : file.name);
    if (!polar || !(await isWanted(polar))) return;
    if (isPol) importOrcPolar(polar);
    else importPolarCsv(text, name);
  }

  return (
    <Section title={t(texts.boatPolars)}>
      <div className={styles.chips}>
        <Select
          style={{ flex: 1 }}
          aria-label={t(texts.boatPolars)}
          allowDeselect={false}
          comboboxProps={{ zIndex: CHOICES }}
          data={[
            { value: '-1', label: t(texts.disabled) },
            ...allPolars.map(({ name }, i) => ({ value: String(i), label: name })),
          ]}
          value={String(allPolars[selectedIndex] ? selectedIndex : -1)}
          onChange={(value) => value !== null && selectPolar(Number(value))}
        />
        <FileButton accept=".csv,.txt,.pol" resetRef={resetFile} onChange={importFile}>
          {(button) => (
            <Tooltip content={t(texts.importFile)}>
              <Button leftSection={<FileUp size={16} aria-hidden />} {...button}>
                CSV/POL
              </Button>
            </Tooltip>
          )}
        </FileButton>
      </div>
      {unreadable && (
        <div style={{ marginTop: 8 }}>
          <Notice signal="warn">{t(texts.unreadable, { file: unreadable })}</Notice>
        </div>
      )}
    </Section>
  );
}
