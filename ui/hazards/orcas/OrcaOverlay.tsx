import { memo, useMemo } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { service } from '../../core/net/services';
import { useAnswer } from '../../core/net/useAnswer';
import { orcaLayer } from '../texts';
import { OrcaCard } from './OrcaCard';
import { asOf, mergeOrcaEvents, type OrcaEvent, OrcaIncidents, OrcaNotices } from './orcaEvent';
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
const FIRST_PAGE = '?f=json&limit=500';
/** Ten thousand notices: a list that goes on is broken. */
const MOST_PAGES = 20;

/** Where boats have met orcas, and where they were seen. */
export const OrcaOverlay = memo(() => {
  const hasGroup = service('orcaIncidents').url !== '';
  const incidents = useAnswer('orcaIncidents', hasGroup ? '' : null, OrcaIncidents);
  const known = incidents?.phase === 'ready' ? incidents.value.events : NONE;
  return <Notices path={FIRST_PAGE} page={1} before={NONE} incidents={known} />;
});

interface NoticesProps {
  path: string;
  page: number;
  /** Those of the pages before. */
  before: Events;
  incidents: Events;
}

/** A page of the notices, and those after it: the list begins years ago. */
function Notices({ path, page, before, incidents }: NoticesProps) {
  const answer = useAnswer('orcaNotices', path, OrcaNotices);
  const found = answer.phase === 'ready' ? answer.value : null;
  const notices = useMemo(() => (found ? [...before, ...found.events] : before), [before, found]);
  return found?.next && page < MOST_PAGES ? (
    <Notices path={found.next} page={page + 1} before={notices} incidents={incidents} />
  ) : (
    <Marks notices={notices} incidents={incidents} />
  );
}

function Marks({ notices, incidents }: { notices: Events; incidents: Events }) {
  const now = useNow(HOUR_MS);
  const visible = useOrcaKinds((s) => s.visible);
  const events = useMemo(
    () => mergeOrcaEvents(incidents, notices).map((event) => asOf(event, now)),
    [incidents, notices, now],
  );
  return (
    <PlacesLayer table={TABLE} places={events} visible={visible}>
      {(event) => <OrcaCard event={event} />}
    </PlacesLayer>
  );
}
