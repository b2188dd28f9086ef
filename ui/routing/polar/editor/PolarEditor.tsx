/*
 * Edits a draft of a polar that the parent holds: an edit builds a new draft, hands it to
 * `onChange`, and the new props redraw the fields, the sliders and the table. Only the selected
 * cell and the current message are local state, and the sliders and the table share that
 * selection. Saving sorts the draft, stops at a duplicate axis value or at a table whose gaps
 * can't be filled, and closes the panel only if `onSave` resolves to true.
 */
import { Button, NumberInput, Slider, TextInput } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { useState } from 'react';
import { formatNumber } from '../../../core/i18n/format';
import { type Message, type Text, useText } from '../../../core/i18n/texts';
import { IconButton } from '../../../core/kit/IconButton';
import kit from '../../../core/kit/kit.module.css';
import { Panel } from '../../../core/kit/Panel';
import { Notice } from '../../../core/kit/signals';
import shared from '../../routing.module.css';
import type { BoatSpecs, Polar } from '../polar';
import styles from '../polar.module.css';
import {
  duplicateIn,
  type PolarDraft,
  sortedDraft,
  withAnotherAngle,
  withAnotherWind,
  withGapsFilled,
} from '../polarDraft';
import { polarPanel, polarEditor as texts } from '../polarTexts';
import { type Cell, SpeedTable } from './SpeedTable';

/**
 * With the angles below, these wind speeds give a new table of 11 rows and 9 columns.
 */
const POLAR_EDITOR_DEFAULT_TWS = [6, 8, 10, 12, 14, 16, 20, 25, 30];
const POLAR_EDITOR_DEFAULT_TWA = [0, 30, 45, 60, 75, 90, 110, 130, 150, 165, 180];
/**
 * The remove buttons are disabled at this length, so they can't empty an axis. An empty axis would
 * turn the selected index into -1.
 */
const MIN_AXIS_LENGTH = 3;
/**
 * Limits only the slider. A speed typed into the table may be higher.
 */
const MAX_SLIDER_KN = 20;

/**
 * The form shows the fields in this order. The labels stay untranslated here, because the
 * translation comes from a hook that runs only while a component renders.
 */
const SPECS: readonly [keyof BoatSpecs, label: Text, unit: string][] = [
  ['loa', texts.specLoa, 'm'],
  ['beam', texts.specBeam, 'm'],
  ['draft', texts.specDraft, 'm'],
  ['displacement', texts.specDispl, 'kg'],
  ['mainSail', texts.specMain, 'm²'],
  ['genoa', texts.specGenoa, 'm²'],
  ['spinnaker', texts.specSpi, 'm²'],
];

/**
 * The row at 0° starts with 0 instead of null, as a boat makes no speed straight into the wind;
 * null marks a cell that is still to be filled. Each empty editor starts from this same object, so
 * edits must copy its arrays and never write into them.
 */
const emptyDraft: PolarDraft = {
  name: '',
  tws: POLAR_EDITOR_DEFAULT_TWS,
  twa: POLAR_EDITOR_DEFAULT_TWA,
  speeds: POLAR_EDITOR_DEFAULT_TWA.map((angle) =>
    POLAR_EDITOR_DEFAULT_TWS.map(() => (angle === 0 ? 0 : null)),
  ),
};

/** The draft with which the editor opens: the selected polar, or an empty table. */
export function draftOf(polar: Polar | null): PolarDraft {
  if (!polar) return emptyDraft;
  const { name, tws, twa, speeds, boatSpecs } = polar;
  // The arrays are those of the polar itself, not copies, so changing them in place would alter
  // the selected polar before it is saved. The key `boatSpecs` is left out if the polar has none,
  // instead of being set to undefined.
  return { name, tws, twa, speeds, ...(boatSpecs && { boatSpecs }) };
}

interface PolarEditorProps {
  draft: PolarDraft;
  /**
   * Receives the whole draft, not only the changed part, and has to store it: the editor keeps no
   * copy of its own.
   */
  onChange: (draft: PolarDraft) => void;
  /** Resolves to false if the sailor cancelled. */
  onSave: (draft: PolarDraft) => Promise<boolean>;
  onClose: () => void;
}

/** Edits a draft of a polar. Plans are computed with the previous polar until the draft is saved. */
export function PolarEditor({ draft, onChange, onSave, onClose }: PolarEditorProps) {
  const t = useText();
  const [cell, setCell] = useState<Cell>({ row: 0, column: 0 });
  const [problem, setProblem] = useState<Message | null>(null);
  const { name, tws, twa, speeds, boatSpecs = {} } = draft;
  /** The cell that the sliders change. Rows and columns can be removed, so it is kept within the table. */
  const selected = { row: Math.min(cell.row, twa.length - 1), column: Math.min(cell.column, tws.length - 1) };
  // Merges into the draft of the current render, so a second call in the same event would undo the
  // first. An axis and its speeds must therefore change in one call. The message is cleared
  // because it may no longer apply after the edit.
  const change = (next: Partial<PolarDraft>) => {
    onChange({ ...draft, ...next });
    setProblem(null);
  };
  // `with` copies the row and the list of rows, so the previous draft stays as it was. It throws a
  // RangeError for an index outside the array; that is why the sliders get the clamped selection,
  // not the raw `cell`.
  const setSpeed = ({ row, column }: Cell, speed: number | null) =>
    change({ speeds: speeds.with(row, (speeds[row] ?? []).with(column, speed)) });

  async function save() {
    // The checks and `onSave` use the sorted draft. It isn't passed to `onChange`.
    const sorted = sortedDraft(draft);
    const { boatSpecs: specs = {}, ...table } = sorted;
    for (const [axis, values] of [
      ['TWA', sorted.twa],
      ['TWS', sorted.tws],
    ] as const) {
      const value = duplicateIn(values);
      // Compared with undefined because 0 is a valid duplicate: two rows at 0° must be reported,
      // too. Angles are checked before wind speeds, and the first duplicate ends the save.
      if (value !== undefined) return setProblem({ text: texts.twice, values: { value, axis } });
    }
    // The filled table serves only as a test here. What goes to `onSave` still has null in its
    // empty cells.
    if (!withGapsFilled(sorted)) return setProblem({ text: texts.noSpeeds });
    // A name of nothing but spaces counts as empty and is replaced by the translated title of the
    // panel.
    const named = { ...table, name: name.trim() || t(polarPanel.customEditor) };
    // Specs without a single entry are left out of the saved draft. If the sailor cancels, the
    // panel stays open with the draft unchanged.
    if (await onSave({ ...named, ...(Object.keys(specs).length > 0 && { boatSpecs: specs }) })) onClose();
  }

  return (
    <Panel title={t(polarPanel.customEditor)} onClose={onClose}>
      <div className={shared.stack}>
        <TextInput
          aria-label={t(texts.customName)}
          placeholder={t(texts.customName)}
          value={name}
          onChange={(event) => change({ name: event.currentTarget.value })}
        />
        <SpecFields specs={boatSpecs} onChange={(specs) => change({ boatSpecs: specs })} />
        <div className={shared.chips}>
          <AxisLength
            axis="TWS"
            length={tws.length}
            onAdd={() => change(withAnotherWind(draft))}
            onRemove={() => change({ tws: tws.slice(0, -1), speeds: speeds.map((row) => row.slice(0, -1)) })}
          />
          <AxisLength
            axis="TWA"
            length={twa.length}
            onAdd={() => change(withAnotherAngle(draft))}
            onRemove={() => change({ twa: twa.slice(0, -1), speeds: speeds.slice(0, -1) })}
          />
        </div>
        <CellSliders draft={draft} selected={selected} onSelect={setCell} onSpeed={setSpeed} />
        <SpeedTable
          draft={draft}
          selected={selected}
          onSelect={setCell}
          onChange={change}
          onSpeed={setSpeed}
        />
        <span className={kit.note}>{t(texts.customHelp)}</span>
        {problem && <Notice signal="warn">{t(problem)}</Notice>}
        <Button variant="filled" onClick={() => void save()}>
          {t(texts.customSave)}
        </Button>
      </div>
    </Panel>
  );
}

function SpecFields({ specs, onChange }: { specs: BoatSpecs; onChange: (specs: BoatSpecs) => void }) {
  const t = useText();
  const setSpec = (key: keyof BoatSpecs, value: string | number) => {
    const { [key]: _, ...others } = specs;
    // The key is taken out first and put back only for a positive number. So "2.5" is stored as
    // 2.5, while an emptied field gives Number('') = 0 and removes the entry.
    onChange(Number(value) > 0 ? { ...others, [key]: Number(value) } : others);
  };
  return (
    <div className={styles.specs}>
      {SPECS.map(([key, label, unit]) => (
        <NumberInput
          key={key}
          label={`${t(label)} (${unit})`}
          placeholder="—"
          min={0}
          hideControls
          value={specs[key] ?? ''}
          onChange={(value) => setSpec(key, value)}
        />
      ))}
    </div>
  );
}

interface AxisLengthProps {
  axis: 'TWS' | 'TWA';
  length: number;
  onAdd: () => void;
  onRemove: () => void;
}

/** The number of angles or wind speeds, with buttons to add one or to remove the last. */
function AxisLength({ axis, length, onAdd, onRemove }: AxisLengthProps) {
  const t = useText();
  return (
    <span className={styles.counter}>
      {axis}:
      <IconButton
        icon={Minus}
        label={t(texts.remove, { axis })}
        disabled={length <= MIN_AXIS_LENGTH}
        onClick={onRemove}
      />
      {length}
      <IconButton icon={Plus} label={t(texts.add, { axis })} onClick={onAdd} />
    </span>
  );
}

interface CellSlidersProps {
  draft: PolarDraft;
  selected: Cell;
  onSelect: (cell: Cell) => void;
  /**
   * Takes no null, unlike the callback of the table: a slider can set a speed but can't empty a
   * cell.
   */
  onSpeed: (cell: Cell, speed: number) => void;
}

/** Sliders that select a cell by angle and wind speed, and set its boat speed. */
function CellSliders({ draft: { twa, tws, speeds }, selected, onSelect, onSpeed }: CellSlidersProps) {
  const t = useText();
  const { row, column } = selected;
  // An empty cell puts the slider at 0 but reads "--", which keeps it distinct from a real speed
  // of 0.
  const speed = speeds[row]?.[column] ?? null;
  return (
    <div className={styles.sliders}>
      <span>TWA</span>
      <Slider
        thumbLabel="TWA"
        label={null}
        max={twa.length - 1}
        value={row}
        onChange={(newRow) => onSelect({ row: newRow, column })}
      />
      <b>{formatNumber(twa[row] ?? 0)}°</b>
      <span>TWS</span>
      <Slider
        thumbLabel="TWS"
        label={null}
        max={tws.length - 1}
        value={column}
        onChange={(newColumn) => onSelect({ row, column: newColumn })}
      />
      <b>{formatNumber(tws[column] ?? 0)} kts</b>
      <span>{t(texts.boatSpeed)}</span>
      <Slider
        thumbLabel={t(texts.boatSpeed)}
        label={null}
        max={MAX_SLIDER_KN}
        step={0.1}
        value={speed ?? 0}
        onChange={(newSpeed) => onSpeed(selected, newSpeed)}
      />
      <b>{speed === null ? '--' : formatNumber(speed, 1)} kts</b>
    </div>
  );
}
