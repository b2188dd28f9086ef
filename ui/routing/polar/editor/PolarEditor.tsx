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
  filledPolar,
  type PolarDraft,
  sortedDraft,
  twiceIn,
  withAnotherAngle,
  withAnotherWind,
} from '../polarDraft';
import { polarPanel, polarEditor as texts } from '../polarTexts';
import { NumberCell } from './NumberCell';

const POLAR_EDITOR_DEFAULT_TWS = [6, 8, 10, 12, 14, 16, 20, 25, 30];
const POLAR_EDITOR_DEFAULT_TWA = [0, 30, 45, 60, 75, 90, 110, 130, 150, 165, 180];
const FEWEST = 3;
const FASTEST_KN = 20;

const SPECS: readonly [keyof BoatSpecs, label: Text, unit: string][] = [
  ['loa', texts.specLoa, 'm'],
  ['beam', texts.specBeam, 'm'],
  ['draft', texts.specDraft, 'm'],
  ['displacement', texts.specDispl, 'kg'],
  ['mainSail', texts.specMain, 'm²'],
  ['genoa', texts.specGenoa, 'm²'],
  ['spinnaker', texts.specSpi, 'm²'],
];

const emptyDraft: PolarDraft = {
  name: '',
  tws: POLAR_EDITOR_DEFAULT_TWS,
  twa: POLAR_EDITOR_DEFAULT_TWA,
  speeds: POLAR_EDITOR_DEFAULT_TWA.map((angle) =>
    POLAR_EDITOR_DEFAULT_TWS.map(() => (angle === 0 ? 0 : null)),
  ),
};

/** What the editor begins with. */
export function draftOf(polar: Polar | null): PolarDraft {
  if (!polar) return emptyDraft;
  const { name, tws, twa, speeds, boatSpecs } = polar;
  return { name, tws, twa, speeds, ...(boatSpecs && { boatSpecs }) };
}

interface PolarEditorProps {
  draft: PolarDraft;
  onChange: (draft: PolarDraft) => void;
  /** Resolves to false when the sailor went back. */
  onSave: (draft: PolarDraft) => Promise<boolean>;
  onClose: () => void;
}

/** The table of speeds, to type in or to correct. Only saving changes the boat that is reckoned with. */
export function PolarEditor({ draft, onChange, onSave, onClose }: PolarEditorProps) {
  const t = useText();
  const [cell, setCell] = useState({ row: 0, column: 0 });
  const [problem, setProblem] = useState<Message | null>(null);
  const { name, tws, twa, speeds, boatSpecs = {} } = draft;
  const row = Math.min(cell.row, twa.length - 1);
  const column = Math.min(cell.column, tws.length - 1);
  const change = (next: Partial<PolarDraft>) => {
    onChange({ ...draft, ...next });
    setProblem(null);
  };
  const setSpeed = (i: number, j: number, speed: number | null) =>
    change({ speeds: speeds.with(i, (speeds[i] ?? []).with(j, speed)) });
  const setSpec = (key: keyof BoatSpecs, value: string | number) => {
    const { [key]: _, ...others } = boatSpecs;
    change({ boatSpecs: Number(value) > 0 ? { ...others, [key]: Number(value) } : others });
  };

  async function save() {
    const sorted = sortedDraft(draft);
    const { boatSpecs: specs = {}, ...table } = sorted;
    for (const [axis, values] of [
      ['TWA', sorted.twa],
      ['TWS', sorted.tws],
    ] as const) {
      const value = twiceIn(values);
      if (value !== undefined) return setProblem({ text: texts.twice, values: { value, axis } });
    }
    if (!filledPolar(sorted)) return setProblem({ text: texts.noSpeeds });
    const named = { ...table, name: name.trim() || t(polarPanel.customEditor) };
    if (await onSave({ ...named, ...(Object.keys(specs).length > 0 && { boatSpecs: specs }) })) onClose();
  }

  const cellName = (i: number, j: number) =>
    t(texts.speedAt, { angle: formatNumber(twa[i] ?? 0), wind: formatNumber(tws[j] ?? 0) });
  const counter = (axis: 'TWS' | 'TWA', count: number, add: () => void, remove: () => void) => (
    <span className={styles.counter}>
      {axis}:
      <IconButton
        icon={Minus}
        label={t(texts.remove, { axis })}
        disabled={count <= FEWEST}
        onClick={remove}
      />
      {count}
      <IconButton icon={Plus} label={t(texts.add, { axis })} onClick={add} />
    </span>
  );
  const speed = speeds[row]?.[column] ?? null;
  return (
    <Panel title={t(polarPanel.customEditor)} onClose={onClose}>
      <div className={shared.stack}>
        <TextInput
          aria-label={t(texts.customName)}
          placeholder={t(texts.customName)}
          value={name}
          onChange={(event) => change({ name: event.currentTarget.value })}
        />
        <div className={styles.specs}>
          {SPECS.map(([key, label, unit]) => (
            <NumberInput
              key={key}
              label={`${t(label)} (${unit})`}
              placeholder="—"
              min={0}
              hideControls
              value={boatSpecs[key] ?? ''}
              onChange={(value) => setSpec(key, value)}
            />
          ))}
        </div>
        <div className={shared.chips}>
          {counter(
            'TWS',
            tws.length,
            () => change(withAnotherWind(draft)),
            () => change({ tws: tws.slice(0, -1), speeds: speeds.map((speedsAt) => speedsAt.slice(0, -1)) }),
          )}
          {counter(
            'TWA',
            twa.length,
            () => change(withAnotherAngle(draft)),
            () => change({ twa: twa.slice(0, -1), speeds: speeds.slice(0, -1) }),
          )}
        </div>
        <div className={styles.sliders}>
          <span>TWA</span>
          <Slider
            thumbLabel="TWA"
            label={null}
            max={twa.length - 1}
            value={row}
            onChange={(chosen) => setCell({ row: chosen, column })}
          />
          <b>{formatNumber(twa[row] ?? 0)}°</b>
          <span>TWS</span>
          <Slider
            thumbLabel="TWS"
            label={null}
            max={tws.length - 1}
            value={column}
            onChange={(chosen) => setCell({ row, column: chosen })}
          />
          <b>{formatNumber(tws[column] ?? 0)} kt</b>
          <span>{t(texts.boatSpeed)}</span>
          <Slider
            thumbLabel={t(texts.boatSpeed)}
            label={null}
            max={FASTEST_KN}
            step={0.1}
            value={speed ?? 0}
            onChange={(chosen) => setSpeed(row, column, chosen)}
          />
          <b>{speed === null ? '--' : formatNumber(speed, 1)} kt</b>
        </div>
        <div className={styles.table}>
          <table>
            <thead>
              <tr>
                <th>TWA\TWS</th>
                {tws.map((wind, j) => (
                  <th key={j}>
                    <NumberCell
                      label={t(texts.windOf, { column: j + 1 })}
                      value={wind}
                      onChange={(value) => value !== null && change({ tws: tws.with(j, value) })}
                    />
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {twa.map((angle, i) => (
                <tr key={i}>
                  <th>
                    <NumberCell
                      label={t(texts.angleOf, { row: i + 1 })}
                      value={angle}
                      onChange={(value) =>
                        value !== null && value <= 180 && change({ twa: twa.with(i, value) })
                      }
                    />
                  </th>
                  {tws.map((_, j) => (
                    <td key={j}>
                      <NumberCell
                        label={cellName(i, j)}
                        value={speeds[i]?.[j] ?? null}
                        chosen={i === row && j === column}
                        onChange={(value) => setSpeed(i, j, value)}
                        onFocus={() => setCell({ row: i, column: j })}
                      />
                    </td>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </div>
        <span className={kit.note}>{t(texts.customHelp)}</span>
        {problem && <Notice signal="warn">{t(problem)}</Notice>}
        <Button variant="filled" onClick={() => void save()}>
          {t(texts.customSave)}
        </Button>
      </div>
    </Panel>
  );
}
