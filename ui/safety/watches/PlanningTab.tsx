import { Button, Checkbox } from '@mantine/core';
import { HOUR_MS } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import { type Text, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { Notice } from '../../core/kit/signals';
import { routeStats } from '../../planning/routes/routeTexts';
import { PassageStart } from '../../routing/passage/PassageStart';
import { PlanFields } from '../../routing/passage/PlanFields';
import { hasArrived } from '../../routing/passage/wayAhead';
import { DAY_AND_CLOCK, ScheduleView } from './ScheduleView';
import type { WatchedPassageNow } from './useWatchedPassage';
import { chooseSystem, useWatches } from './useWatches';
import styles from './watches.module.css';
import { watchSchedule as texts } from './watchScheduleTexts';
import { type WatchCrewMember, type WatchSystemType, watchkeepers } from './watchSystem';

const WATCH_SYSTEM_OPTIONS: readonly { type: WatchSystemType; label: Text; description: Text }[] = [
  { type: '3h', label: ['3h / 3h', '3 h / 3 h'], description: texts.desc3h },
  { type: '4h', label: ['4h / 4h', '4 h / 4 h'], description: texts.desc4h },
  { type: '4-4-6', label: ['4-4-6', '4-4-6'], description: texts.desc446 },
  { type: 'swedish', label: texts.swedish, description: texts.descSwedish },
];

const isSameCrew = (a: readonly WatchCrewMember[], b: readonly WatchCrewMember[]) =>
  a.map(({ id, role }) => id + role).join() === b.map(({ id, role }) => id + role).join();

/** A smaller change of the arrival isn't reported: each new forecast can move it by up to two watches. */
const ARRIVAL_TOLERANCE_MS = 8 * HOUR_MS;

/** The watch system, the passage plan, and the schedule that is generated from them. */
export function PlanningTab({ watched }: { watched: WatchedPassageNow }) {
  const t = useText();
  const { crew, systemType, addsOnCallCrew } = useWatches();
  const { passage, isExpected, isLoading, schedule, fit, onGenerate } = watched;
  const isOver = passage !== null && hasArrived(passage);
  return (
    <>
      <h3 className={styles.heading}>{t(texts.system)}</h3>
      <div className={styles.systems}>
        {WATCH_SYSTEM_OPTIONS.map(({ type, label, description }) => (
          <Card key={type} chosen={type === systemType} onChoose={() => chooseSystem(type)}>
            <b>{t(label)}</b>
            <div className={kit.soft}>{t(description)}</div>
          </Card>
        ))}
      </div>
      <Checkbox
        label={t(texts.autoDouble)}
        checked={addsOnCallCrew}
        onChange={({ currentTarget }) => useWatches.setState({ addsOnCallCrew: currentTarget.checked })}
      />
      {passage && <PassageStart passage={passage} isExpected={isExpected} />}
      {!isOver && <PlanFields isUnderWay={!isExpected && passage?.isUnderWay} />}
      {isLoading && <p className={kit.note}>{t(routeStats.fetchingForecast)}</p>}
      {watchkeepers(crew).length < 2 && <Notice signal="info">{t(texts.warnTooFew)}</Notice>}
      <Button
        variant="filled"
        disabled={isLoading || !passage || isOver || watchkeepers(crew).length < 2}
        onClick={onGenerate}
      >
        {t(texts.generate)}
      </Button>
      {schedule && (schedule.systemType !== systemType || !isSameCrew(schedule.crew, crew)) && (
        <p className={kit.note}>{t(texts.stays)}</p>
      )}
      {schedule &&
        passage &&
        fit === 'fits' &&
        Math.abs(passage.arrivalMs - schedule.arrivalMs) > ARRIVAL_TOLERANCE_MS && (
          <Notice signal="info">
            {t(texts.endsElse, { time: localTime(passage.arrivalMs, DAY_AND_CLOCK) })}
          </Notice>
        )}
      {schedule && fit && schedule.slots.length > 0 && (
        <ScheduleView key={schedule.key} schedule={schedule} fit={fit} />
      )}
    </>
  );
}
