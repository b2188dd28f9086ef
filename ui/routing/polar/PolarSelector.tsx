import { Button, FileButton, Select } from '@mantine/core';
import { ChartPie, FileUp, Pencil, Sailboat } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { CHOICES } from '../../core/kit/theme';
import styles from '../routing.module.css';
import { polars as texts } from '../texts';
import { isTypicalBoat } from './builtinPolars';
import { OrcCatalogPicker } from './catalogue/OrcCatalogPicker';
import { PolarDiagramPanel } from './diagram/PolarDiagramPanel';
import { PolarEditor } from './editor/PolarEditor';
import { type Polar, speedsKey } from './polar';
import { filledPolar, type PolarDraft } from './polarDraft';
import { importPolarText } from './polarText';
import { polarPanel } from './polarTexts';
import { activePolar, usePolarSelection } from './usePolarSelection';
import { wantedPolar } from './wantedPolar';

const FILE_END = /\.(csv|txt|pol)$/i;

type Open = 'diagram' | 'editor' | 'catalogue' | null;

/** Chooses the boat that everything reckons with. */
export function PolarSelector() {
  const t = useText();
  const { allPolars, selectedIndex, learnedIndex } = usePolarSelection();
  const { selectPolar, importOrcPolar } = usePolarSelection.getState();
  const polar = usePolarSelection(activePolar);
  const [open, setOpen] = useState<Open>(null);
  const [unreadable, setUnreadable] = useState<string | null>(null);
  const resetFile = useRef<() => void>(null);
  const toggle = (view: Open) => setOpen(open === view ? null : view);

  /** False when the sailor went back. */
  async function take(draft: PolarDraft): Promise<boolean> {
    const wanted = await wantedPolar(draft, t);
    if (wanted) importOrcPolar(wanted);
    return wanted !== null;
  }

  async function importFile(file: File | null) {
    if (!file) return;
    resetFile.current?.(); // the same file can be chosen again
    const draft = importPolarText(await file.text(), file.name.replace(FILE_END, ''));
    const isReadable = draft !== null && filledPolar(draft) !== null;
    setUnreadable(isReadable ? null : file.name);
    if (isReadable && (await take(draft))) setOpen('diagram');
  }

  const nameOf = ({ name }: Polar, i: number) => (i === learnedIndex ? `🧠 ${name}` : name);
  return (
    <Section title={t(texts.boatPolars)}>
      <div className={styles.stack}>
        <Select
          aria-label={t(texts.boatPolars)}
          allowDeselect={false}
          comboboxProps={{ zIndex: CHOICES }}
          data={[
            { value: '-1', label: t(texts.disabled) },
            ...allPolars.map((one, i) => ({ value: String(i), label: nameOf(one, i) })),
          ]}
          value={String(selectedIndex)}
          onChange={(value) => value !== null && selectPolar(Number(value))}
        />
        {polar && isTypicalBoat(speedsKey(polar)) && (
          <span className={styles.soft}>{t(polarPanel.findYours)}</span>
        )}
        {learnedIndex >= 0 && selectedIndex === learnedIndex && (
          <span className={styles.better}>{t(polarPanel.learnedActive)}</span>
        )}
        <div className={styles.chips}>
          <Tooltip content={t(polarPanel.orcCatalog)}>
            <Button
              leftSection={<Sailboat size={16} aria-hidden />}
              aria-expanded={open === 'catalogue'}
              onClick={() => toggle('catalogue')}
            >
              ORC
            </Button>
          </Tooltip>
          <FileButton accept=".csv,.txt,.pol" resetRef={resetFile} onChange={importFile}>
            {(button) => (
              <Tooltip content={t(texts.importFile)}>
                <Button leftSection={<FileUp size={16} aria-hidden />} {...button}>
                  CSV/POL
                </Button>
              </Tooltip>
            )}
          </FileButton>
          <Tooltip content={t(polar ? polarPanel.customEdit : polarPanel.customEditor)}>
            <Button
              leftSection={<Pencil size={16} aria-hidden />}
              aria-expanded={open === 'editor'}
              onClick={() => toggle('editor')}
            >
              {t(polarPanel.edit)}
            </Button>
          </Tooltip>
          <Tooltip content={t(polarPanel.diagram)}>
            <Button
              leftSection={<ChartPie size={16} aria-hidden />}
              aria-expanded={open === 'diagram'}
              disabled={!polar}
              onClick={() => toggle('diagram')}
            >
              {t(polarPanel.diagramShort)}
            </Button>
          </Tooltip>
        </div>
        {unreadable && <Notice signal="warn">{t(texts.unreadable, { file: unreadable })}</Notice>}
        {open === 'diagram' && polar && <PolarDiagramPanel key={speedsKey(polar)} polar={polar} />}
        {open === 'editor' && (
          <PolarEditor
            key={polar ? speedsKey(polar) : ''}
            initialPolar={polar}
            onSave={take}
            onClose={() => setOpen(null)}
          />
        )}
        {open === 'catalogue' && (
          <OrcCatalogPicker
            onSelect={async (chosen) => {
              if (await take(chosen)) setOpen('diagram');
            }}
            onClose={() => setOpen(null)}
          />
        )}
      </div>
    </Section>
  );
}
