/*
 * Shows the draft as a grid of number cells, with angles as rows, wind speeds as columns and both
 * axes editable in the headers. It holds no state: header edits leave as a new axis, speed edits
 * go out cell by cell, and focusing a speed cell selects it. Rows and columns are keyed by index,
 * because a key made from the axis value would change while typing and cost the input its focus.
 */
import { formatNumber } from '../../../core/i18n/format';
import { useText } from '../../../core/i18n/texts';
import styles from '../polar.module.css';
import type { PolarDraft } from '../polarDraft';
import { polarEditor as texts } from '../polarTexts';
import { NumberCell } from './NumberCell';

/** A cell of the speed table. */
export interface Cell {
  /**
   * Both are indexes into the axes, not degrees or knots: in the default table, row 2 and column 0
   * mean 45° at 6 kts.
   */
  row: number;
  column: number;
}

interface SpeedTableProps {
  draft: PolarDraft;
  selected: Cell;
  onSelect: (cell: Cell) => void;
  onChange: (change: Partial<PolarDraft>) => void;
  onSpeed: (cell: Cell, speed: number | null) => void;
}

/** The whole polar as a table. The numbers of both axes can be edited, too. */
export function SpeedTable({ draft, selected, onSelect, onChange, onSpeed }: SpeedTableProps) {
  const t = useText();
  // Shown in the order of the draft, even if that is unsorted during an edit. Sorting here would
  // move the cell in which the sailor is typing.
  const { tws, twa, speeds } = draft;
  // An emptied header and an angle above 180 aren't passed on, so the axis keeps its last accepted
  // value. Typing 200 as an angle passes on 2, then 20, and the cell returns to 20 when it loses
  // the focus.
  return (
    <div className={styles.table}>
      <table>
        <thead>
          <tr>
            <th>TWA\TWS</th>
            {tws.map((wind, column) => (
              <th key={column}>
                <NumberCell
                  label={t(texts.windOf, { column: column + 1 })}
                  value={wind}
                  onChange={(value) => value !== null && onChange({ tws: tws.with(column, value) })}
                />
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {twa.map((angle, row) => (
            <tr key={row}>
              <th>
                <NumberCell
                  label={t(texts.angleOf, { row: row + 1 })}
                  value={angle}
                  onChange={(value) =>
                    value !== null && value <= 180 && onChange({ twa: twa.with(row, value) })
                  }
                />
              </th>
              {tws.map((wind, column) => (
                <td key={column}>
                  <NumberCell
                    label={t(texts.speedAt, { angle: formatNumber(angle), wind: formatNumber(wind) })}
                    value={speeds[row]?.[column] ?? null}
                    chosen={row === selected.row && column === selected.column}
                    onChange={(speed) => onSpeed({ row, column }, speed)}
                    onFocus={() => onSelect({ row, column })}
                  />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
