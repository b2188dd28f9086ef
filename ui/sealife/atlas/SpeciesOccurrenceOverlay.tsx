/*
 * Draws the records of the open species as dots on the chart and asks for them again when the
 * species or the resting view changes. The species comes from the useAtlas store, the state of the
 * request goes to useReportState, and the dots go to CanvasMarks with a tooltip for each.
 */
import { useEffect, useState } from 'react';
import { DAY_MS, utcDate } from '../../../common/utcTime';
import { UNKNOWN } from '../../core/kit/Figures';
import { CanvasMarks, type MarkLook } from '../../core/map/canvas/CanvasMarks';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { fetchObisOccurrences } from './findSpecies';
import type { ObisOccurrence } from './species';
import { useAtlas } from './useAtlas';

const REST_MS = 250;
const MAX_RECORDS = 300;
const RADIUS_PX = 4;
/** Dates farther than 270 years from 1970 are errors in the records. */
const MAX_DATE_MS = 1e5 * DAY_MS;

/**
 * The circle is drawn around 0, 0, so the origin has to be at the mark when draw is called.
 */
const LOOK: MarkLook<ObisOccurrence> = {
  radiusPx: RADIUS_PX,
  draw(context) {
    context.beginPath();
    context.arc(0, 0, RADIUS_PX, 0, 2 * Math.PI);
    context.fillStyle = 'rgb(52 211 153 / 0.8)';
    context.strokeStyle = '#065f46';
    context.fill();
    context.stroke();
  },
};
const NONE: readonly ObisOccurrence[] = [];

/** Map layer: the records of the species whose page is open. */
export function SpeciesOccurrenceOverlay() {
  const view = useRestingView(REST_MS);
  const species = useAtlas((s) => s.species);
  const aphiaID = species?.aphiaID;
  // The number is stored with the records so that dots of another species vanish at once on
  // switching. After a move of the chart it still matches, and the old dots stay until the new
  // answer is ready, or if it fails.
  const [loaded, setLoaded] = useState({ aphiaID, occurrences: NONE });
  const [state, setState] = useState<AnswerState>({ phase: 'loading' });
  useReportState(state);
  useEffect(() => {
    if (aphiaID === undefined) return;
    const abort = new AbortController();
    fetchObisOccurrences(aphiaID, view, MAX_RECORDS, abort.signal).then(
      (answer) => {
        if (abort.signal.aborted) return;
        setState(answer);
        if (answer.phase === 'ready') setLoaded({ aphiaID, occurrences: answer.value });
      },
      () => {}, // cancelled
    );
    return () => abort.abort();
  }, [aphiaID, view]);
  // Escaped because the tooltip is built as HTML.
  const name = `<b>${escapeHtml(species?.scientificName ?? '')}</b>`;
  return (
    <CanvasMarks
      marks={loaded.aphiaID === aphiaID ? loaded.occurrences : NONE}
      look={LOOK}
      tooltipHtml={({ timeMs, depthM }) => {
        // Null is tested explicitly, since 0 is a valid time (the start of 1970) and a depth of 0
        // is shown as "0 m".
        const date = timeMs === null || Math.abs(timeMs) > MAX_DATE_MS ? UNKNOWN : utcDate(timeMs);
        const depth = depthM === null ? UNKNOWN : `${Math.round(depthM)} m`;
        return `${name}<br>${date} · ${depth}`;
      }}
      pane="markerPane"
    />
  );
}
