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
import { confirmedPolar } from './confirmedPolar';
import { PolarDiagramPanel } from './diagram/PolarDiagramPanel';
import { draftOf, PolarEditor } from './editor/PolarEditor';
import { speedsKey } from './polar';
import { gapsIn, type PolarDraft, withGapsFilled, withZerosAsGaps } from './polarDraft';
import { importPolarText } from './polarText';
import { polarPanel } from './polarTexts';
import { activePolar, usePolarSelection } from './usePolarSelection';

/** Maximum size of a polar file. Polars have a few kilobytes, so a larger file is something else. */
const MAX_FILE_BYTES = 200_000;
const FILE_EXTENSION = /\.(csv|txt|pol)$/i;

type OpenView = 'editor' | 'catalogue' | null;

/** Lets the sailor select, import or edit the polar that all plans are computed with. */
export function PolarSelector() {
  const t = useText();
  const { importOrcPolar } = usePolarSelection.getState();
  const polar = usePolarSelection(activePolar);
  const [openView, setOpenView] = useState<OpenView>(null);
  const [showsDiagram, setShowsDiagram] = useState(false);
  /**
   * Unsaved edits by `speedsKey`. They stay while another polar is selected, or while the "Edit" button hides the
   * editor. Closing the editor's panel discards them.
   */
  const [drafts, setDrafts] = useState<Readonly<Record<string, PolarDraft>>>({});
  const [unreadableFile, setUnreadableFile] = useState<string | null>(null);
  const polarKey = polar ? speedsKey(polar) : '';
  const toggleView = (view: OpenView) => setOpenView(openView === view ? null : view);

  /** Saves a draft as the sailor's own polar and selects it. Returns false if the sailor cancelled. */
  async function takeDraft(draft: PolarDraft): Promise<boolean> {
    const confirmed = await confirmedPolar(draft, t);
    if (!confirmed) return false;
    importOrcPolar(confirmed); // in spite of its name, for polars from any source
    setOpenView(null);
    setShowsDiagram(true);
    return true;
  }

  async function importFile(file: File) {
    const isSmall = file.size < MAX_FILE_BYTES;
    const draft = isSmall ? importPolarText(await file.text(), file.name.replace(FILE_EXTENSION, '')) : null;
    const isReadable = draft !== null && withGapsFilled(draft) !== null;
    setUnreadableFile(isReadable ? null : file.name);
    if (isReadable) await takeDraft(draft);
  }

  return (
    <Section title={t(texts.boatPolars)}>
      <div className={styles.stack}>
        <PolarChoice onFill={takeDraft} />
        <PolarButtons
          hasPolar={polar !== null}
          openView={openView}
          onToggleView={toggleView}
          showsDiagram={showsDiagram}
          onToggleDiagram={() => setShowsDiagram(!showsDiagram)}
          onFile={importFile}
        />
        {unreadableFile && <Notice signal="warn">{t(texts.unreadable, { file: unreadableFile })}</Notice>}
        {openView === 'editor' && (
          <PolarEditor
            key={`editor ${polarKey}`}
            draft={drafts[polarKey] ?? draftOf(polar)}
            onChange={(draft) => setDrafts((draftsByKey) => ({ ...draftsByKey, [polarKey]: draft }))}
            onSave={takeDraft}
            onClose={() => {
              setOpenView(null);
              setDrafts(({ [polarKey]: _, ...others }) => others);
            }}
          />
        )}
        {openView === 'catalogue' && (
          <OrcCatalogPicker onSelect={takeDraft} onClose={() => setOpenView(null)} />
        )}
        {showsDiagram && polar && <PolarDiagramPanel key={`diagram ${polarKey}`} polar={polar} />}
      </div>
    </Section>
  );
}

interface PolarButtonsProps {
  hasPolar: boolean;
  openView: OpenView;
  onToggleView: (view: OpenView) => void;
  showsDiagram: boolean;
  onToggleDiagram: () => void;
  onFile: (file: File) => void;
}

/** The buttons for the catalogue of the Offshore Racing Congress (ORC), import, editor and diagram. */
function PolarButtons(props: PolarButtonsProps) {
  const { hasPolar, openView, onToggleView, showsDiagram, onToggleDiagram, onFile } = props;
  const t = useText();
  return (
    <div className={`${styles.chips} ${styles.oneLine}`}>
      <Tooltip content={t(polarPanel.orcCatalog)}>
        <Button
          leftSection={<Sailboat size={16} aria-hidden />}
          aria-expanded={openView === 'catalogue'}
          onClick={() => onToggleView('catalogue')}
        >
          ORC
        </Button>
      </Tooltip>
      <ImportButton onFile={onFile} />
      <Tooltip content={t(hasPolar ? polarPanel.customEdit : polarPanel.customEditor)}>
        <Button
          leftSection={<Pencil size={16} aria-hidden />}
          aria-expanded={openView === 'editor'}
          onClick={() => onToggleView('editor')}
        >
          {t(polarPanel.edit)}
        </Button>
      </Tooltip>
      <Tooltip content={t(polarPanel.diagram)}>
        <Button
          leftSection={<ChartPie size={16} aria-hidden />}
          aria-expanded={showsDiagram}
          disabled={!hasPolar}
          onClick={onToggleDiagram}
        >
          {t(polarPanel.diagramShort)}
        </Button>
      </Tooltip>
    </div>
  );
}

/** The list of polars, and notes on the selected one. */
function PolarChoice({ onFill }: { onFill: (draft: PolarDraft) => Promise<boolean> }) {
  const t = useText();
  const { allPolars, selectedIndex, learnedIndex, selectPolar } = usePolarSelection();
  const polar = usePolarSelection(activePolar);
  const isLearned = learnedIndex >= 0 && selectedIndex === learnedIndex;
  const draft = polar && !isLearned ? withZerosAsGaps(polar) : null;
  const gaps = draft ? gapsIn(draft).length : 0;
  return (
    <>
      <Select
        aria-label={t(texts.boatPolars)}
        allowDeselect={false}
        comboboxProps={{ zIndex: CHOICES }}
        data={[
          { value: '-1', label: t(texts.disabled) },
          ...allPolars.map(({ name }, i) => {
            // An edited built-in polar keeps its name unless the sailor changes it, so two polars can have the same name.
            const isSecond = allPolars.findIndex((other) => other.name === name) < i;
            return { value: String(i), label: isSecond ? t(polarPanel.own, { name }) : name };
          }),
        ]}
        value={String(selectedIndex)}
        onChange={(value) => value !== null && selectPolar(Number(value))}
      />
      {polar && isTypicalBoat(speedsKey(polar)) && (
        <span className={kit.note}>{t(polarPanel.findYours)}</span>
      )}
      {draft && gaps > 0 && (
        <Notice
          signal="warn"
          action={
            <Button size="xs" onClick={() => void onFill(draft)}>
              {t(polarPanel.fill)}
            </Button>
          }
        >
          {t(polarPanel.stops, { count: gaps })}
        </Notice>
      )}
      {isLearned && <span className={styles.better}>{t(polarPanel.learnedActive)}</span>}
    </>
  );
}

function ImportButton({ onFile }: { onFile: (file: File) => void }) {
  const t = useText();
  const resetFile = useRef<() => void>(null);
  return (
    <FileButton
      accept=".csv,.txt,.pol"
      resetRef={resetFile}
      onChange={(file) => {
        if (!file) return;
        resetFile.current?.(); // so that the same file can be chosen again
        onFile(file);
      }}
    >
      {(button) => (
        <Tooltip content={t(texts.importFile)}>
          <Button leftSection={<FileUp size={16} aria-hidden />} {...button}>
            CSV/POL
          </Button>
        </Tooltip>
      )}
    </FileButton>
  );
}
