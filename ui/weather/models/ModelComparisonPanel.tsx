/*
 * Compares the forecasts of the chosen weather models at the centre of the chart. The choice of
 * models and the centre make up the request, and its answer decides which one of the states is
 * shown: waiting, failed, nothing or ready. When ready, the first comparison goes to `Compared`,
 * which derives the spread between models once and uses it for the warning, the table, the
 * confidence bar and both diagrams. The hour comes from the shared shown time, so the figures
 * follow it without a new request from here.
 */
import { Button } from '@mantine/core';
import { RefreshCw } from 'lucide-react';
import { useMemo } from 'react';
import { formatAge } from '../../core/i18n/durations';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import kit from '../../core/kit/kit.module.css';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { useRefreshable } from '../../core/net/useAnswer';
import { useChartPlace } from '../../core/session/useChartPlace';
import { hourShown, useShown } from '../../core/session/useShown';
import { COMPARISON_MODELS, comparedModel, toggleComparedModel, useComparedModels } from './comparedModels';
import { modelComparison as texts } from './comparisonTexts';
import { ModelSpreadCanvas } from './ModelSpreadCanvas';
import { comparisonPath, type ModelComparison, ModelComparisons } from './modelComparison';
import { computeModelSpreads, confidenceSignal, type SpreadStats } from './modelSpread';
import styles from './models.module.css';

/** Differences between models above which a warning is shown. */
const DIVERGENCE = { windKn: 10, pressureHpa: 5 };

/** Section of the forecast panel that compares weather models at the centre of the chart. */
export function ModelComparisonPanel() {
  const t = useText();
  const selected = useComparedModels((s) => s.selected);
  const centre = useChartPlace((s) => s.center);
  // A comparison needs two models. With fewer the path is null, so there is nothing to request,
  // and a hint to select more is shown.
  const isEnough = selected.length > 1;
  // The path depends on the centre and the selection, so moving the chart or toggling a chip leads
  // to a different request.
  const { answer, refresh, isRefreshing } = useRefreshable(
    'openMeteo',
    isEnough ? comparisonPath([centre], selected) : null,
    ModelComparisons,
  );
  return (
    <div className={styles.comparison}>
      <span className={kit.note}>{t(texts.intro)}</span>
      <div className={styles.choices}>
        {COMPARISON_MODELS.map(({ id, name, colour }) => (
          <ChoiceChip key={id} chosen={selected.includes(id)} onChoose={() => toggleComparedModel(id)}>
            <span
              className={styles.dot}
              style={{ background: selected.includes(id) ? colour : 'var(--edge)' }}
            />
            {name}
          </ChoiceChip>
        ))}
      </div>
      {!isEnough && <Empty>{t(texts.selectTwo)}</Empty>}
      {answer?.phase === 'loading' && <Waiting lines={4}>{t(texts.loading)}</Waiting>}
      {answer?.phase === 'failed' && (
        <Failed isOffline={answer.isOffline} title={t(texts.failed)}>
          {t(answer.reason)}
        </Failed>
      )}
      {answer?.phase === 'nothing' && <Empty>{t(texts.nothing)}</Empty>}
      {answer?.phase === 'ready' && answer.value[0] && (
        <>
          {answer.isOld && <Age>{t(texts.old, { age: formatAge(Date.now() - answer.fetchedAt) })}</Age>}
          <Compared comparison={answer.value[0]} />
          <Button
            size="xs"
            leftSection={<RefreshCw size={14} aria-hidden />}
            disabled={isRefreshing}
            onClick={refresh}
          >
            {t(texts.refresh)}
          </Button>
        </>
      )}
    </div>
  );
}

/**
 * Shows one comparison at the shown hour. The index `hour` is used for `times`, `spreads` and the
 * models' series alike, so all of them must keep the same order of hours.
 */
function Compared({ comparison }: { comparison: ModelComparison }) {
  const t = useText();
  const shownHourMs = useShown(hourShown);
  // Depends on the comparison alone, so moving through the hours only picks another row and
  // doesn't compute the spreads again.
  const spreads = useMemo(() => computeModelSpreads(comparison), [comparison]);
  // This is -1 if the shown hour isn't among the forecast's times. `spreads[-1]` is then undefined
  // and the message below replaces the table.
  const hour = comparison.times.indexOf(shownHourMs);
  const row = spreads[hour];
  // One of the two quantities is enough to go on; the other one's cells then show a dash.
  if (!row?.wind && !row?.pressure) return <Empty>{t(texts.notThen)}</Empty>;
  // A missing quantity counts as a spread of 0 and can't raise the warning. The limits themselves
  // don't either: a wind spread of exactly 10 kn gives none, 10.5 kn does.
  const isDivergent =
    (row.wind?.spread ?? 0) > DIVERGENCE.windKn || (row.pressure?.spread ?? 0) > DIVERGENCE.pressureHpa;
  // Takes undefined as well as null, because a series may have no entry at this hour and a
  // quantity may have no statistics.
  const figure = (value: number | null | undefined, decimals: number) =>
    value == null ? '—' : formatNumber(value, decimals);
  // Half the spread is shown as a deviation to either side: a spread of 9 gives ± 4.5. The value
  // of a single model has nothing to differ from, so it gets a dash instead of a misleading zero.
  const half = (stats: SpreadStats | null) =>
    stats && stats.count > 1 ? `±${formatNumber(stats.spread / 2, 1)}` : '—';
  return (
    <>
      {isDivergent && <Notice signal="warn" title={t(texts.divergenceWarning)} />}
      <table className={styles.figures}>
        <thead>
          <tr>
            <td />
            <th scope="col">{t(texts.windSpeed)} (kts)</th>
            <th scope="col">{t(weatherNames.pressure)} (hPa)</th>
          </tr>
        </thead>
        <tbody>
          {comparison.models.map(({ modelId, windSpeed, pressure }) => (
            <tr key={modelId}>
              <th scope="row">
                <span className={styles.dot} style={{ background: comparedModel(modelId)?.colour }} />
                {comparedModel(modelId)?.name ?? t(texts.onlyOne)}
              </th>
              <td>{figure(windSpeed[hour], 0)}</td>
              <td>{figure(pressure[hour], 1)}</td>
            </tr>
          ))}
          <tr className={styles.total}>
            <th scope="row">{t(texts.mean)}</th>
            <td>{figure(row.wind?.mean, 0)}</td>
            <td>{figure(row.pressure?.mean, 1)}</td>
          </tr>
          <tr>
            <th scope="row">{t(texts.spread)}</th>
            <td>{half(row.wind)}</td>
            <td>{half(row.pressure)}</td>
          </tr>
        </tbody>
      </table>
      <ConfidenceBar value={row.confidence} />
      {(
        [
          ['windSpeed', texts.windTimeline],
          ['pressure', texts.pressureTimeline],
        ] satisfies [string, Text][]
      ).map(([field, title]) => (
        <ModelSpreadCanvas
          key={field}
          title={t(title)}
          field={field as 'windSpeed' | 'pressure'}
          comparison={comparison}
          spreads={spreads}
          currentHour={hour}
        />
      ))}
    </>
  );
}

/** The models' agreement as a bar. `value` is from 0 to 1. */
export function ConfidenceBar({ value }: { value: number | null }) {
  // Null means that there is no confidence to show: the track stays empty and a dash replaces the
  // number. That differs from 0, which is shown as 0 %.
  const t = useText();
  // The rounded number is used for both the width and the label, so 0.734 gives a bar of 73 % and
  // the same figure beside it. The colour is chosen from the unrounded value.
  const percent = value === null ? null : Math.round(value * 100);
  return (
    <div className={styles.confidence}>
      <span>{t(texts.confidence)}</span>
      <span className={styles.track}>
        {value !== null && (
          <span style={{ width: `${percent}%`, background: `var(--${confidenceSignal(value)})` }} />
        )}
      </span>
      <b>{percent === null ? '—' : formatWithUnit(percent, '%')}</b>
    </div>
  );
}
