import { Button, FileButton, Select } from '@mantine/core';
import { ChartPie, FileUp, Pencil, Sailboat } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { CHOICES } from '../../core/kit/theme';
import styles from '../routing.module.css';
import { polars as texts } from '../texts';
import { isTypicalBoat } from './builtinPolars';
import { OrcCatalogPicker } from './catalogue/OrcCatalogPicker';
import { PolarDiagramPanel } from './diagram/PolarDiagramPanel';
import { draftOf, PolarEditor } from './editor/PolarEditor';
import { speedsKey } from './polar';
import { filledPolar, gapsIn, type PolarDraft, withoutStops } from './polarDraft';
import { importPolarText } from './polarText';
import { polarPanel } from './polarTexts';
import { activePolar, usePolarSelection } from './usePolarSelection';
import { wantedPolar } from './wantedPolar';

/** A polar has a few kilobytes: a larger file is another one. */
const MOST_BYTES = 200_000;
const FILE_END = /\.(csv|txt|pol)$/i;

type Open = 'editor' | 'catalogue' | null;

/** Chooses the boat that everything reckons with. */
export function PolarSelector() {
  const t = useText();
  const { allPolars, selectedIndex, learnedIndex } = usePolarSelection();
  const { selectPolar, importOrcPolar } = usePolarSelection.getState();
  const polar = usePolarSelection(activePolar);
  const [open, setOpen] = useState<Open>(null);
  const [showsDiagram, setShowsDiagram] = useState(false);
  /** What was typed for each polar: it stays while another is chosen or the editor is folded, until it is saved or closed. */
  const [drafts, setDrafts] = useState<Readonly<Record<string, PolarDraft>>>({});
  const [unreadable, setUnreadable] = useState<string | null>(null);
  const resetFile = useRef<() => void>(null);
  const whole = polar && selectedIndex !== learnedIndex ? withoutStops(polar) : null;
  const stops = whole ? gapsIn(whole).length : 0;
  const edited = polar ? speedsKey(polar) : '';
  const toggle = (view: Open) => setOpen(open === view ? null : view);

  /** False when the sailor went back. */
  async function take(draft: PolarDraft): Promise<boolean> {
    const wanted = await wantedPolar(draft, t);
    if (!wanted) return false;
    importOrcPolar(wanted);
    setOpen(null);
    setShowsDiagram(true);
    return true;
  }

  async function importFile(file: File | null) {
    if (!file) return;
    resetFile.current?.(); // the same file can be chosen again
    const isSmall = file.size < MOST_BYTES;
    const draft = isSmall ? importPolarText(await file.text(), file.name.replace(FILE_END, '')) : null;
    const isReadable = draft !== null && filledPolar(draft) !== null;
    setUnreadable(isReadable ? null : file.name);
    if (isReadable) await take(draft);
  }

  return (
    <Section title={t(texts.boatPolars)}>
      <div className={styles.stack}>
        <Select
          aria-label={t(texts.boatPolars)}
          allowDeselect={false}
          comboboxProps={{ zIndex: CHOICES }}
          data={[
            { value: '-1', label: t(texts.disabled) },
            ...allPolars.map(({ name }, i) => ({
              value: String(i),
              // A corrected typical boat keeps her name unless the sailor gives her another.
              label:
                allPolars.findIndex((other) => other.name === name) < i ? t(polarPanel.own, { name }) : name,
            })),
          ]}
          value={String(selectedIndex)}
          onChange={(value) => value !== null && selectPolar(Number(value))}
        />
        {polar && isTypicalBoat(speedsKey(polar)) && (
          <span className={kit.note}>{t(polarPanel.findYours)}</span>
        )}
        {whole && stops > 0 && (
          <Notice
            signal="warn"
            action={
              <Button size="xs" onClick={() => void take(whole)}>
                {t(polarPanel.fill)}
              </Button>
            }
          >
            {t(polarPanel.stops, { count: stops })}
          </Notice>
        )}
        {learnedIndex >= 0 && selectedIndex === learnedIndex && (
          <span className={styles.better}>{t(polarPanel.learnedActive)}</span>
        )}
        <div className={`${styles.chips} ${styles.oneLine}`}>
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
              aria-expanded={showsDiagram}
              disabled={!polar}
              onClick={() => setShowsDiagram(!showsDiagram)}
            >
              {t(polarPanel.diagramShort)}
            </Button>
          </Tooltip>
        </div>
        {unreadable && <Notice signal="warn">{t(texts.unreadable, { file: unreadable })}</Notice>}
        {open === 'editor' && (
          <PolarEditor
            key={edited}
            draft={drafts[edited] ?? draftOf(polar)}
            onChange={(draft) => setDrafts((all) => ({ ...all, [edited]: draft }))}
            onSave={take}
            onClose={() => {
              setOpen(null);
              setDrafts(({ [edited]: _, ...others }) => others);
            }}
          />
        )}
        {open === 'catalogue' && <OrcCatalogPicker onSelect={take} onClose={() => setOpen(null)} />}
        {showsDiagram && polar && <PolarDiagramPanel key={speedsKey(polar)} polar={polar} />}
      </div>
    </Section>
  );
}
