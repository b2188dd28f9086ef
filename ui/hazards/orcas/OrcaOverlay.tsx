import { memo, useCallback, useContext, useEffect, useMemo, useState } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import type { AnswerState } from '../../core/net/answer';
import { ReportState, type StateReporter } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { useAnswer } from '../../core/net/useAnswer';
import { useReportEmptyView } from '../../harbours/card/useReportEmptyView';
import { orcaLayer } from '../texts';
import { OrcaCard } from './OrcaCard';
import { mergeOrcaEvents, type OrcaEvent, OrcaIncidents, OrcaNotices, withKind } from './orcaEvent';
import { ORCA_KINDS, useOrcaKinds } from './orcaKinds';
import { orcas as texts } from './orcaTexts';

const TABLE: PlaceTable<OrcaEvent> = {
  title: orcaLayer.layer,
  kinds: ORCA_KINDS,
  sizePx: () => 28,
  facts: ({ source, timeMs }, t) => [
    [source, timeMs !== null && t(texts.daysAgo, { count: Math.floor((Date.now() - timeMs) / DAY_MS) })]
      .filter(Boolean)
      .join(' · '),
  ],
};

type Events = Parameters<typeof mergeOrcaEvents>[0];
const NONE: Events = [];
/** Minimum zoom at which a view without orcas is reported as empty. */
const MIN_ZOOM = 5;
const FIRST_PAGE = '?f=json&limit=500';
/** Maximum number of pages, for ten thousand notices. A longer list can only be a fault of the service, such as a loop. */
const MAX_PAGES = 20;

/**
 * Map layer: where orcas were seen, and where they have touched boats. The notices are from the Portuguese hydrographic office,
 * the incidents from GTOA, a working group on these orcas.
 */
export const OrcaOverlay = memo(() => {
  const [incidents, setIncidents] = useState(NONE);
  const report = useContext(ReportState);
  // The layer also works without the incidents, so their failure is reported as a remark only.
  const reportGroup = useCallback<StateReporter>(
    (answer, state, retry) => report(answer, state?.phase === 'failed' ? NO_INCIDENTS : state, retry),
    [report],
  );
  return (
    <>
      {service('orcaIncidents').url !== '' && (
        <ReportState value={reportGroup}>
          <Incidents onEvents={setIncidents} />
        </ReportState>
      )}
      <Notices path={FIRST_PAGE} page={1} before={NONE} incidents={incidents} />
    </>
  );
});

const NO_INCIDENTS: AnswerState = { phase: 'nothing', reason: { text: texts.noGroup }, isViewEmpty: true };

function Incidents({ onEvents }: { onEvents: (events: Events) => void }) {
  const answer = useAnswer('orcaIncidents', '', OrcaIncidents);
  const events = answer.phase === 'ready' ? answer.value.events : NONE;
  useEffect(() => onEvents(events), [events, onEvents]);
  return null;
}

interface NoticesProps {
  path: string;
  page: number;
  /** Notices of the earlier pages. */
  before: Events;
  incidents: Events;
}

/** Loads a page of the notices, then renders itself again for the next page. The innermost one draws the marks. */
function Notices({ path, page, before, incidents }: NoticesProps) {
  const answer = useAnswer('orcaNotices', path, OrcaNotices);
  const result = answer.phase === 'ready' ? answer.value : null;
  const notices = useMemo(() => (result ? [...before, ...result.events] : before), [before, result]);
  return result?.next && page < MAX_PAGES ? (
    <Notices path={result.next} page={page + 1} before={notices} incidents={incidents} />
  ) : (
    <Marks notices={notices} incidents={incidents} />
  );
}

function Marks({ notices, incidents }: { notices: Events; incidents: Events }) {
  const now = useNow(HOUR_MS);
  const visible = useOrcaKinds((s) => s.visible);
  const events = useMemo(
    () => mergeOrcaEvents(incidents, notices).map((event) => withKind(event, now)),
    [incidents, notices, now],
  );
  useReportEmptyView(events, MIN_ZOOM, texts.noneHere);
  return (
    <PlacesLayer table={TABLE} places={events} visible={visible}>
      {(event) => <OrcaCard event={event} />}
    </PlacesLayer>
  );
}
