/*
 * Presents what was learned from logged crossings: summary figures, a table of observed mean
 * speeds and, once waves were observed, a table of the speed kept in them. The data comes from the
 * polar selection store; without a learned polar only a note appears. Both tables grade their
 * cells by the number of observations, through the same function. The panel can also reset the
 * learned polar, with an offer to undo that.
 */
import { Select } from '@mantine/core';
import { RotateCcw } from 'lucide-react';
import { useState } from 'react';
import { formatCount, formatDate, formatNumber, formatWithUnit } from '../../../core/i18n/format';
import { type Text, useText } from '../../../core/i18n/texts';
import { Figures } from '../../../core/kit/Figures';
import { Fold } from '../../../core/kit/Fold';
import { IconButton } from '../../../core/kit/IconButton';
import kit from '../../../core/kit/kit.module.css';
import { Section } from '../../../core/kit/Panel';
import { Tooltip } from '../../../core/kit/Tooltip';
import { CHOICES } from '../../../core/kit/theme';
import { offerUndo } from '../../../core/kit/undo';
import shared from '../../routing.module.css';
import styles from '../polar.module.css';
import { aiPolars as texts } from '../polarTexts';
import { usePolarSelection } from '../usePolarSelection';
import type { WaveDeratingTable } from '../waveDerating';
import type { LearnedPolar } from './learnedPolar';
import { resetLearnedPolar } from './learnFromCrossing';
import { learnedShare, POLAR_CELL_FULL_WEIGHT_COUNT } from './learnPolar';
import { SelectLearnedPolar } from './SelectLearnedPolar';
import { waveDeratingStatistics } from './waveLearning';

/**
 * Expects a value on a scale of 0 to 100, so a ratio must be multiplied by 100 first. The result
 * is spread into a figure next to its label.
 */
const percent = (value: number) => ({ value: formatNumber(value, 0), unit: '%' });

/** Shows the polar that was learned from logged crossings, and how many observations support it. */
export function LearnedPolarPanel() {
  const t = useText();
  const learned = usePolarSelection((s) => s.learnedPolar);
  // The hooks stand above this return, since React needs the same hooks in the same order at each
  // render.
  if (!learned)
    return (
      <Section title={t(texts.title)}>
        <span className={kit.note}>{t(texts.noData)}</span>
      </Section>
    );
  const { crossingsUsed, avgEfficiency, basePolarName, lastUpdated, totalObservations, waveDerating } =
    learned;
  const date = formatDate(Date.parse(lastUpdated), { day: 'numeric', month: 'short', year: 'numeric' });
  // A click on reset removes the polar at once; the function that `resetLearnedPolar` returns is
  // then offered as the undo. It restores nothing if another learned polar was stored in the
  // meantime. Coverage and confidence come from the same function and differ only in the count
  // passed to it: 1 or the count for full weight.
  return (
    <Section
      title={t(texts.title)}
      note={
        <IconButton
          icon={RotateCcw}
          label={t(texts.reset)}
          onClick={() => offerUndo({ text: texts.wasReset }, resetLearnedPolar())}
        />
      }
    >
      <div className={shared.stack}>
        <Figures
          figures={[
            { label: t(texts.crossings), value: crossingsUsed },
            { label: t(texts.coverage), ...percent(learnedShare(learned, 1)) },
            { label: t(texts.confidence), ...percent(learnedShare(learned, POLAR_CELL_FULL_WEIGHT_COUNT)) },
          ]}
        />
        <Figures figures={[{ label: t(texts.efficiency), ...percent(avgEfficiency) }]} />
        <span className={kit.note}>
          {t(texts.basedOn)} : {basePolarName} · {date} · {t(texts.observations)} :{' '}
          {formatCount(totalObservations)}
        </span>
        <div>
          <SelectLearnedPolar />
        </div>
        <Fold head={t(texts.grid)}>
          <ObservedSpeeds learned={learned} />
        </Fold>
        {waveDerating.totalObservations > 0 && (
          <Fold head={`${t(texts.waves)} (${waveDerating.totalObservations} obs)`}>
            <WaveDeratingPanel waveDerating={waveDerating} />
          </Fold>
        )}
      </div>
    </Section>
  );
}

/**
 * These names are also the keys of the legend texts and the values of `data-level`, so renaming
 * one affects all three.
 */
type Level = 'none' | 'low' | 'medium' | 'high';

/**
 * No observation gives "none", 1 or 2 give "low", and from 3 on it is "medium" until the count for
 * full weight is reached.
 */
const cellConfidenceLevel = (count: number): Level =>
  count === 0 ? 'none' : count < 3 ? 'low' : count < POLAR_CELL_FULL_WEIGHT_COUNT ? 'medium' : 'high';

/** The mean of the logged speeds for each angle and wind speed. */
function ObservedSpeeds({ learned: { twa, tws, observations } }: { learned: LearnedPolar }) {
  const t = useText();
  // The axis values serve as React keys, so they must be unique within their axis. An angle
  // without a row of observations shows only its header.
  return (
    <div className={styles.table}>
      <table className={styles.observed}>
        <thead>
          <tr>
            <th>TWA\TWS</th>
            {tws.map((wind) => (
              <th key={wind}>{formatNumber(wind)}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {twa.map((angle, i) => (
            <tr key={angle}>
              <th>{formatNumber(angle)}°</th>
              {observations[i]?.map(({ count, sumSpeed, sumWaveHeight }, j) => {
                // The cells store sums, so the mean is computed here: 4 observations with a sum of
                // 26 kts give 6.5. For a count of 0 the division gives NaN, which is never shown,
                // because both uses below check the count first.
                const speed = formatNumber(sumSpeed / count, 1);
                const waves = formatNumber(sumWaveHeight / count, 1);
                return (
                  <Tooltip
                    key={tws[j]}
                    content={count > 0 ? t(texts.cell, { count, speed, waves }) : t(texts.none)}
                  >
                    <td data-level={cellConfidenceLevel(count)}>{count > 0 ? speed : '--'}</td>
                  </Tooltip>
                );
              })}
            </tr>
          ))}
        </tbody>
      </table>
      <div className={styles.levels}>
        {(['none', 'low', 'medium', 'high'] as const).map((level) => (
          <span key={level} data-level={level}>
            {t(texts[level])}
          </span>
        ))}
      </div>
    </div>
  );
}

/**
 * Only these exact angles get a name; the header shows other directions in degrees.
 */
const DIRECTIONS: Readonly<Record<number, Text>> = { 0: texts.head, 90: texts.beam, 180: texts.follow };

/** The speed in waves in percent of the polar speed, by height and direction, for a chosen wave period. */
function WaveDeratingPanel({ waveDerating }: { waveDerating: WaveDeratingTable }) {
  const t = useText();
  // Ratios and observations are nested in the same order: wave height, then period, then
  // direction.
  const { hs, tp, dir, ratios, observations } = waveDerating;
  // Adds up the observations of each period over all heights and directions. Two heights with the
  // counts 1, 0, 2 and 0, 3, 0 in a period give 6.
  const countsByPeriod = tp.map((_, j) =>
    observations.reduce((sum, rows) => sum + (rows[j] ?? []).reduce((n, cell) => n + cell.count, 0), 0),
  );
  // Opens with the period that has the most observations, the first of them in a tie. The initial
  // value is computed only on mount, so new data doesn't override the sailor's choice.
  const [period, setPeriod] = useState(() => countsByPeriod.indexOf(Math.max(...countsByPeriod)));
  const { coverage, confidence, meanRatio } = waveDeratingStatistics(waveDerating);
  return (
    <div className={shared.stack}>
      <Figures
        figures={[
          { label: t(texts.coverage), ...percent(coverage) },
          { label: t(texts.confidence), ...percent(confidence) },
          { label: t(texts.kept), ...percent(100 * meanRatio) },
        ]}
      />
      <Select
        label={t(texts.period)}
        allowDeselect={false}
        comboboxProps={{ zIndex: CHOICES }}
        data={tp.map((seconds, j) => ({ value: String(j), label: formatWithUnit(seconds, 's') }))}
        value={String(period)}
        onChange={(value) => setPeriod(Number(value))}
      />
      <div className={styles.table}>
        <table className={styles.observed}>
          <thead>
            <tr>
              <th>Hs\Dir</th>
              {dir.map((angle) => (
                <th key={angle}>{DIRECTIONS[angle] ? t(DIRECTIONS[angle]) : `${angle}°`}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {hs.map((height, i) => (
              <tr key={height}>
                <th>{formatWithUnit(height, 'm')}</th>
                {dir.map((angle, k) => {
                  // A ratio of 0.85 is shown as 85 %. A missing ratio counts as 1, which means no
                  // loss of speed.
                  const share = 100 * (ratios[i]?.[period]?.[k] ?? 1);
                  // The count doesn't change the share. It sets the level of the cell and decides
                  // whether the tooltip calls the value observed or taken from the model.
                  const count = observations[i]?.[period]?.[k]?.count ?? 0;
                  return (
                    <Tooltip
                      key={angle}
                      content={t(count > 0 ? texts.observed : texts.byModel, {
                        count,
                        percent: share.toFixed(0),
                      })}
                    >
                      <td data-level={cellConfidenceLevel(count)}>{formatWithUnit(share, '%', 0)}</td>
                    </Tooltip>
                  );
                })}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  );
}
