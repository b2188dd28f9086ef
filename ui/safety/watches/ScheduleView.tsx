import { Button, Select } from '@mantine/core';
import { ArrowDown, ArrowUp, Moon, X } from 'lucide-react';
import { useLayoutEffect, useRef, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { localTime, localZone } from '../../core/i18n/clock';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatDate } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { RowsInSight } from '../../core/kit/RowsInSight';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { showTab } from '../../core/session/useSidebar';
import { useOfficialLog } from '../../logbook/official/useOfficialLog';
import { crewNames, exportWatchesToOfficialLog } from './exportWatches';
import { computeCrewWatchStats } from './restRules';
import { SeverityMark } from './SeverityMark';
import { applyEdit, cancelEdit, editSlots, openSchedule, type Schedule, saveSchedule } from './useWatches';
import { WatchTimeline } from './WatchTimeline';
import styles from './watches.module.css';
import type { ScheduleFit } from './watchSchedules';
import { watchSchedule as texts } from './watchScheduleTexts';
import { areAllManned, assignWatch, forecastEnd, swapCrews, type WatchSlot } from './watchSlots';
import type { WatchCrewMember } from './watchSystem';

interface ScheduleViewProps {
  schedule: Schedule;
  fit: ScheduleFit;
}

export const DAY_AND_CLOCK = {
  weekday: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const;

/** The shown schedule: its warnings, timeline and list of watches, which can be edited, saved and exported. */
export function ScheduleView({ schedule, fit }: ScheduleViewProps) {
  const t = useText();
  const { savedId, slots, isInEdit } = schedule;
  const isManned = areAllManned(slots);
  return (
    <>
      {savedId && (
        <div className={styles.line}>
          <b className={styles.wide}>{schedule.name}</b>
          <IconButton icon={X} label={t(texts.closeSaved)} onClick={() => openSchedule(null)} />
        </div>
      )}
      {fit === 'outdated' && <Notice signal="warn">{t(texts.changed)}</Notice>}
      {fit === 'unsure' && (
        <Notice signal="info">
          {t(texts.beganThen, { time: localTime(schedule.plannedMs ?? schedule.departureMs, DAY_AND_CLOCK) })}
        </Notice>
      )}
      {!isManned && <Notice signal="danger">{t(texts.unmanned)}</Notice>}
      <WatchTimeline {...schedule} />
      <Legend schedule={schedule} />
      <ForecastNote slots={slots} />
      {!isInEdit && fit !== 'outdated' && isManned && <SaveAndExport schedule={schedule} />}
      <Section title={t(texts.allSlots)} note={<EditButtons schedule={schedule} />}>
        <WatchList schedule={schedule} />
      </Section>
    </>
  );
}

/** All watches, in a box with its own scroll bar. It opens at the present one. */
function WatchList({ schedule }: { schedule: Schedule }) {
  const { slots, crew, departureMs, isInEdit } = schedule;
  const nowMs = useNow(60_000);
  const present = slots.findIndex(({ startTime, endTime }) => startTime <= nowMs && nowMs < endTime);
  const box = useRef<HTMLDivElement>(null);
  const presentAtFirst = useRef(present);
  useLayoutEffect(() => {
    if (presentAtFirst.current < 0 || !box.current) return;
    box.current.scrollTop = (presentAtFirst.current - 1) * ROW_PX;
    box.current.scrollIntoView({ block: 'nearest' });
  }, []);
  return (
    <div ref={box} className={styles.list}>
      <RowsInSight items={slots.map((slot, index) => ({ slot, index }))} heightPx={ROW_PX}>
        {({ slot, index }) => (
          <WatchSlotRow
            key={slot.startTime}
            slot={slot}
            crew={crew}
            zone={localZone(departureMs)}
            isPresent={index === present}
          >
            {isInEdit && <SlotControls schedule={schedule} index={index} />}
          </WatchSlotRow>
        )}
      </RowsInSight>
    </div>
  );
}

/** The colour of each crew member in the timeline, with the hours on watch. */
function Legend({ schedule: { slots, crew } }: { schedule: Schedule }) {
  const t = useText();
  return (
    <div className={styles.legend}>
      {computeCrewWatchStats(slots, crew)
        .filter(({ slotCount }) => slotCount > 0)
        .map(({ crewId, name, color, totalHours }) => (
          <span key={crewId}>
            <span className={styles.dot} style={{ background: color }} /> {name} {formatEtaHours(totalHours)}
          </span>
        ))}
      <span>
        <Moon size={12} aria-hidden /> {t(texts.nightWatch)}
      </span>
    </div>
  );
}

/** Shows the time after which no forecast covers the watches. */
function ForecastNote({ slots }: Pick<Schedule, 'slots'>) {
  const t = useText();
  const endMs = forecastEnd(slots);
  if (endMs === null) return null;
  return (
    <p className={kit.note}>
      {endMs === slots[0]?.startTime
        ? t(texts.noForecast)
        : t(texts.forecastEnds, { time: localTime(endMs, DAY_AND_CLOCK) })}
    </p>
  );
}

/** Buttons that start an edit of the watches, and then keep or cancel the changes. */
function EditButtons({ schedule }: { schedule: Schedule }) {
  const t = useText();
  return (
    <span className={styles.line}>
      {schedule.isInEdit ? (
        <>
          <Button size="xs" onClick={applyEdit}>
            {t(texts.saveEdit)}
          </Button>
          <Button size="xs" onClick={cancelEdit}>
            {t(texts.cancel)}
          </Button>
        </>
      ) : (
        <>
          {localZone(schedule.departureMs)}
          <Button size="xs" onClick={() => editSlots(schedule, schedule.slots)}>
            {t(texts.edit)}
          </Button>
        </>
      )}
    </span>
  );
}

/** Moves a watch's crew up and down the list, or gives the watch to somebody else. */
function SlotControls({ schedule, index }: { schedule: Schedule; index: number }) {
  const t = useText();
  const { slots, crew } = schedule;
  const swapWith = (otherIndex: number) => editSlots(schedule, swapCrews(slots, index, otherIndex));
  return (
    <>
      <IconButton
        icon={ArrowUp}
        label={t(texts.up)}
        disabled={index === 0}
        onClick={() => swapWith(index - 1)}
      />
      <IconButton
        icon={ArrowDown}
        label={t(texts.down)}
        disabled={index === slots.length - 1}
        onClick={() => swapWith(index + 1)}
      />
      <Select
        className={styles.role}
        aria-label={t(texts.whoStands)}
        allowDeselect={false}
        data={crew.map(({ id, name }) => ({ value: id, label: name }))}
        value={slots[index]?.crewIds[0] ?? null}
        onChange={(chosen) => chosen && editSlots(schedule, assignWatch(slots, index, chosen))}
      />
    </>
  );
}

type Export = { phase: 'idle' | 'writing' | 'closed' | 'failed' } | { phase: 'done'; count: number };

/** Buttons that save the schedule, and export it to the official log. */
function SaveAndExport({ schedule }: { schedule: Schedule }) {
  const { savedId, slots, crew } = schedule;
  const t = useText();
  const [state, setState] = useState<Export>({ phase: 'idle' });
  /** The watches that were exported. Once they change, they can be exported again. */
  const [exportedKey, setExportedKey] = useState('');
  const slotsKey = slots.map(({ crewIds, startTime }) => `${startTime} ${crewIds}`).join();
  const isExported = exportedKey === slotsKey && state.phase === 'done';
  const exportToLog = async () => {
    setState({ phase: 'writing' });
    const count = await exportWatchesToOfficialLog(slots, crew).catch(() => null);
    if (typeof count !== 'number') {
      setState({ phase: count ?? 'failed' });
      return;
    }
    setExportedKey(slotsKey);
    setState({ phase: 'done', count });
    void useOfficialLog.getState().load();
  };
  return (
    <>
      <div className={styles.line}>
        {!savedId && <Button onClick={() => saveSchedule(schedule)}>{t(texts.save)}</Button>}
        <Button disabled={isExported || state.phase === 'writing'} onClick={exportToLog}>
          {t(isExported ? texts.exported : texts.exportLogbook)}
        </Button>
      </div>
      {isExported && state.phase === 'done' && (
        <p className={kit.note}>{t(texts.exportedCount, { count: state.count })}</p>
      )}
      {state.phase === 'closed' && (
        <Notice
          signal="warn"
          action={
            <Button size="xs" onClick={() => showTab('logbook/official')}>
              {t(texts.openLog)}
            </Button>
          }
        >
          {t(texts.noOpenVoyage)}
        </Notice>
      )}
      {state.phase === 'failed' && <Notice signal="danger">{t(texts.notExported)}</Notice>}
    </>
  );
}

const ROW_PX = 48;
const CLOCK = { hour: '2-digit', minute: '2-digit' } as const;

interface WatchSlotRowProps {
  /** The time zone that the list's head names. A watch in another one, after a change to summer time, names its own. */
  zone?: string;
  slot: WatchSlot;
  crew: readonly WatchCrewMember[];
  isPresent?: boolean;
  /** Controls in place of the weather. */
  children?: React.ReactNode;
}

/** One watch: who stands it, when, and in what weather. */
export function WatchSlotRow(props: WatchSlotRowProps) {
  const { slot, crew, zone = localZone(slot.startTime), isPresent, children } = props;
  const t = useText();
  const { startTime, endTime, isNight, weatherSeverity } = slot;
  const colour = crew.find(({ id }) => id === slot.crewIds[0])?.color;
  return (
    <div
      className={styles.slot}
      style={{ height: ROW_PX }}
      data-severity={weatherSeverity}
      aria-current={isPresent ? 'time' : undefined}
    >
      <span className={styles.dot} style={{ background: colour ?? 'var(--edge)' }} />
      <div className={styles.wide}>
        <div className={styles.names}>{crewNames(slot, crew).join(', ')}</div>
        <div className={styles.when}>
          {formatDate(startTime, DAY_AND_CLOCK)} – {formatDate(endTime, CLOCK)}
          {localZone(endTime) !== zone && ` ${localZone(endTime)}`} (
          {formatEtaHours((endTime - startTime) / HOUR_MS)})
          {isNight && <Moon size={12} role="img" aria-label={t(texts.nightWatch)} />}
        </div>
      </div>
      {children || <SeverityMark severity={weatherSeverity} />}
    </div>
  );
}
