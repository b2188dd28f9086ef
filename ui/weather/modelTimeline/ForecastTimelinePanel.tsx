/*
 * Shows the hourly forecasts of wind, waves or currents for one place as a table below the chart.
 * The panel picks the place and the metric; a component for each metric requests its data and
 * turns the answer into rows of one common form. `Timeline` then handles the phases of any such
 * answer and passes the rows, together with the sky, to `HourGrid`. The place and the chosen
 * models live in the store `useModelTimeline`, while the metric is state of the panel and starts
 * as wind each time it is mounted.
 */
import { Locate, Settings2, Waves, WavesArrowUp, Wind, X } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatAge } from '../../core/i18n/durations';
import { formatLatLng2 } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { isTouched } from '../../core/kit/isTouched';
import kit from '../../core/kit/kit.module.css';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { onChangeOf } from '../../core/kit/reportFaults';
import { Tabs } from '../../core/kit/Tabs';
import { common } from '../../core/kit/texts';
import type { Answer } from '../../core/net/answer';
import { useAnswer } from '../../core/net/useAnswer';
import { useBelowChart } from '../../core/session/useBelowChart';
import { useFlyTo } from '../../core/session/useFlyTo';
import { comparisonPath, ModelComparisons } from '../models/modelComparison';
import { WaveEnsembles, waveModelsPath } from '../models/waveModels';
import { HourGrid } from './HourGrid';
import { ModelPicker } from './ModelPicker';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import type { TimelineMetric } from './timelineCells';
import {
  CurrentRows,
  currentsPath,
  SkyAnswer,
  skiesPath,
  type TimelineRows,
  waveRows,
  windRows,
} from './timelineRows';
import {
  closeTimeline,
  setTimelinePoint,
  TIMELINE_MODEL_LABELS,
  useModelTimeline,
  useTimelinePlace,
} from './useModelTimeline';

/** The unit, and what the second figure is: gusts or wave period. Currents have a single figure, in knots. */
const UNITS: Partial<Record<TimelineMetric, Text>> = { wind: texts.unit, waves: texts.waveUnit };

/** Panel below the chart with the hourly forecasts of several models for one place. */
export function ForecastTimelinePanel() {
  const t = useText();
  const place = useTimelinePlace();
  // Set only when the sailor chose a point for the timeline. It decides whether the header names
  // the place or shows coordinates with a button to clear them.
  const custom = useModelTimeline((s) => s.customPoint);
  const [metric, setMetric] = useState<TimelineMetric>('wind');
  // Kept when the metric changes: the picker disappears with waves or currents, and is there again
  // on return to wind.
  const [isPicking, setIsPicking] = useState(false);
  // When the sailor chooses a place in a list elsewhere, the timeline shows that place.
  useEffect(
    () =>
      onChangeOf(useFlyTo, ({ chosen }, before) => {
        // Changes of other fields in that store must not move the timeline, hence the comparison
        // with the former choice. When the choice is cleared, the timeline keeps its point.
        if (chosen && chosen !== before.chosen) setTimelinePoint(chosen);
      }),
    [],
  );
  useBelowChart(closeTimeline);
  return (
    <section className={styles.timeline} aria-label={t(texts.open)}>
      <header>
        <div className={styles.metrics}>
          <Tabs
            level="boxes"
            label={t(texts.open)}
            selected={metric}
            onSelect={setMetric}
            tabs={[
              { id: 'wind', label: t(texts.wind), icon: Wind },
              { id: 'waves', label: t(texts.waves), icon: WavesArrowUp },
              { id: 'currents', label: t(texts.currents), icon: Waves },
            ]}
          />
        </div>
        <span className={kit.soft}>{UNITS[metric] ? t(UNITS[metric]) : 'kts'}</span>
        <span className={styles.spacer} />
        {place && !custom && (
          <>
            <Locate size={14} aria-hidden />
            <b>{place.source === 'boat' ? t(texts.boat) : place.name || 'WPT 1'}</b>
            <span className={kit.soft}>{t(isTouched() ? texts.dragPlace : texts.otherPlace)}</span>
          </>
        )}
        {custom && (
          <>
            <Locate size={14} aria-hidden />
            {formatLatLng2(custom.lat, custom.lng)}
            <IconButton icon={X} label={t(texts.clearPoint)} onClick={() => setTimelinePoint(null)} />
          </>
        )}
        {metric === 'wind' && (
          <IconButton
            icon={Settings2}
            label={t(texts.modelSettings)}
            aria-pressed={isPicking}
            onClick={() => setIsPicking(!isPicking)}
          />
        )}
        <IconButton icon={X} label={t(common.close)} onClick={closeTimeline} />
      </header>
      <div className={styles.body}>
        {!place && <Empty>{t(texts.noPosition)}</Empty>}
        {place && metric === 'wind' && <WindTimeline place={place} />}
        {place && metric === 'waves' && <WaveTimeline place={place} />}
        {place && metric === 'currents' && <CurrentTimeline place={place} />}
        {metric === 'wind' && isPicking && <ModelPicker onClose={() => setIsPicking(false)} />}
      </div>
    </section>
  );
}

function WindTimeline({ place }: { place: LatLng }) {
  const t = useText();
  const chosen = useModelTimeline((s) => s.activeModels);
  // The service rejects a request with an unknown model.
  const active = useMemo(() => chosen.filter((id) => id in TIMELINE_MODEL_LABELS), [chosen]);
  // Without a known model the path is null, so there is no request and no answer, and the hint
  // about missing models is shown. `active` is memoized because the rows below depend on its
  // identity.
  const path = active.length > 0 ? comparisonPath([place], active) : null;
  const answer = useAnswer('openMeteo', path, ModelComparisons);
  // The request names a single place, so its comparison is the first in the answer.
  const comparison = answer?.phase === 'ready' ? answer.value[0] : undefined;
  // Memoized so that the rows keep their identity between renders; otherwise the memoized cells of
  // `HourGrid` would be rendered again each time.
  const rows = useMemo(() => comparison && windRows(comparison, active), [comparison, active]);
  // This return has to stay below the hooks, which React requires to run in the same order at each
  // render.
  if (!answer) return <Empty>{t(texts.noModels)}</Empty>;
  return <Timeline metric="wind" place={place} answer={answer} rows={rows} />;
}

function WaveTimeline({ place }: { place: LatLng }) {
  const answer = useAnswer('openMeteoMarine', waveModelsPath([place]), WaveEnsembles);
  const ensemble = answer.phase === 'ready' ? answer.value[0] : undefined;
  const rows = useMemo(() => ensemble && waveRows(ensemble), [ensemble]);
  return <Timeline metric="waves" place={place} answer={answer} rows={rows} />;
}

function CurrentTimeline({ place }: { place: LatLng }) {
  const answer = useAnswer('openMeteoMarine', currentsPath(place), CurrentRows);
  // `CurrentRows` already gives rows, so unlike wind and waves no conversion is needed here. Null
  // becomes undefined to suit the optional prop.
  const rows = answer.phase === 'ready' ? (answer.value ?? undefined) : undefined;
  return <Timeline metric="currents" place={place} answer={answer} rows={rows} />;
}

/**
 * `answer` is used only for its phase, its age and the reason of a failure. Its value has a
 * different type for each metric and therefore arrives separately, as `rows`.
 */
interface TimelineProps {
  metric: TimelineMetric;
  place: LatLng;
  answer: Answer<unknown>;
  rows?: TimelineRows;
}

function Timeline({ metric, place, answer, rows }: TimelineProps) {
  const t = useText();
  // Requested apart from the forecast: if the sky is still loading or has failed, the table
  // appears without icons.
  const sky = useAnswer('openMeteo', skiesPath(place), SkyAnswer);
  // The last rows are shown while those of another place or other models are loading.
  const lastRows = useRef<TimelineRows>(undefined);
  // Each metric has its own component, so switching from wind to waves mounts a new `Timeline`
  // with an empty ref. Rows of one metric therefore never appear under another.
  if (rows) lastRows.current = rows;
  // Old rows stand in only while loading. After a failure or an empty answer they would pass for
  // the forecast of the new place.
  const shownRows = rows ?? (answer.phase === 'loading' ? lastRows.current : undefined);
  if (answer.phase === 'failed')
    return (
      <Failed isOffline={answer.isOffline} title={t(texts.failed)}>
        {t(answer.reason)}
      </Failed>
    );
  if (answer.phase === 'nothing') return <Empty>{t(texts.noData)}</Empty>;
  // Reached during the first load, when there are no earlier rows to show yet.
  if (!shownRows) return <Waiting lines={5}>{t(texts.loading)}</Waiting>;
  return (
    <>
      {answer.phase === 'ready' && answer.isOld && (
        <Age>{t(texts.old, { age: formatAge(Date.now() - answer.fetchedAt) })}</Age>
      )}
      <HourGrid
        metric={metric}
        isBusy={answer.phase === 'loading'}
        skies={sky.phase === 'ready' ? sky.value : undefined}
        {...shownRows}
      />
    </>
  );
}
