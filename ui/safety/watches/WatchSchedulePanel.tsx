import { CalendarClock } from 'lucide-react';
import { useLayoutEffect, useMemo, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Empty } from '../../core/kit/phases';
import { Tabs } from '../../core/kit/Tabs';
import { activePassage, activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { CrewTab } from './CrewTab';
import { PlanningTab } from './PlanningTab';
import { ReviewTab } from './ReviewTab';
import { findRestViolations } from './restRules';
import { useWatchedPassage } from './useWatchedPassage';
import { followWatches, openRunningSchedule } from './useWatches';
import { watchSchedule as texts } from './watchScheduleTexts';
import { areAllManned } from './watchSlots';

followWatches(); // once, when this view is first loaded: nothing uses the crew and the schedules before

/** The tab "Crew" of the route: watch schedules for the active route's passage. */
export function WatchSchedulePanel() {
  const t = useText();
  const [tab, setTab] = useState<'crew' | 'planning' | 'review'>('crew');
  const route = useUserRoutes(activePassage);
  const routeId = useUserRoutes((s) => activeRoute(s)?.id);
  useLayoutEffect(() => {
    if (routeId && openRunningSchedule(routeId)) setTab('planning');
  }, [routeId]);
  const watched = useWatchedPassage();
  const { schedule } = watched;
  const violations = useMemo(
    () => (schedule ? findRestViolations(schedule.slots, schedule.crew) : []),
    [schedule],
  );
  if (!route) return <Empty icon={CalendarClock}>{t(texts.needRoute)}</Empty>;
  return (
    <div className={kit.stack}>
      <Tabs
        level="boxes"
        label={t(texts.title)}
        tabs={[
          { id: 'crew', label: t(texts.tabCrew) },
          { id: 'planning', label: t(texts.tabPlanning) },
          {
            id: 'review',
            label: t(texts.tabReview),
            alarm: violations.length > 0 || !areAllManned(schedule?.slots ?? []),
          },
        ]}
        selected={tab}
        onSelect={setTab}
      />
      {tab === 'crew' && <CrewTab />}
      {tab === 'planning' && <PlanningTab watched={watched} />}
      {tab === 'review' && (
        <ReviewTab schedule={schedule} violations={violations} onOpen={() => setTab('planning')} />
      )}
    </div>
  );
}
