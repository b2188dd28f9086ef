/*
 * Shows the stored routing runs as a row of chips, each with its departure time and, if known, its
 * objective. List and chips read the same routing store: the list takes the history from it, and a
 * chip compares its own id with the result on screen. Choosing or deleting goes through that
 * store's actions, so the chips follow the store and keep no state of their own.
 */
import { Button } from '@mantine/core';
import { CalendarClock, X } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Section } from '../../core/kit/Panel';
import { ChoiceChip } from '../../core/kit/signals';
import { formatUtcSlotLabel } from '../departures/departureTimes';
import styles from '../routing.module.css';
import type { IsochroneHistoryEntry } from '../storedResults';
import { isochrone as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { OBJECTIVE_ICONS, OBJECTIVES } from './objectives';

/** The stored results of earlier routing runs for this route, to show again or to delete. */
export function RunHistory({ disabled }: { disabled: boolean }) {
  const t = useText();
  const runs = useIsochroneRouting((s) => s.departureHistory);
  // The hooks above have to run before this return, because React expects the same hooks in every
  // render. With an empty history the whole section disappears, title included.
  if (runs.length === 0) return null;
  return (
    <Section
      title={t(texts.departureHistory)}
      note={
        runs.length > 1 && (
          <Button
            size="compact-xs"
            variant="subtle"
            color="red"
            disabled={disabled}
            onClick={useIsochroneRouting.getState().clearDepartureHistory}
          >
            {t(texts.clearHistory)}
          </Button>
        )
      }
    >
      <div className={styles.chips}>
        {runs.map((run) => (
          <Run key={run.id} run={run} disabled={disabled} />
        ))}
      </div>
    </Section>
  );
}

function Run({ run, disabled }: { run: IsochroneHistoryEntry; disabled: boolean }) {
  const t = useText();
  // A run's id is the computation time of its result, so comparing the two finds the run on
  // screen. With no result, no run counts as shown.
  const isShown = useIsochroneRouting((s) => s.result?.computedAt === run.id);
  // Actions are read once without subscribing, so they cause no extra renders.
  const { switchDeparture, deleteDeparture } = useIsochroneRouting.getState();
  // An objective that isn't in the list gives undefined here: the run then gets the calendar icon
  // and no objective text, instead of a failed lookup.
  const objective = OBJECTIVES.find((candidate) => candidate === run.objective);
  const Icon = objective ? OBJECTIVE_ICONS[objective] : CalendarClock;
  const departure = formatUtcSlotLabel(new Date(run.depMs));
  // The id doubles as a timestamp in milliseconds, hence the date made from it.
  const computed = t(texts.runComputed, { time: formatUtcSlotLabel(new Date(run.id)) });
  return (
    <span className={styles.run}>
      <ChoiceChip
        chosen={isShown}
        disabled={disabled}
        tooltip={computed}
        onChoose={() => isShown || switchDeparture(run.id)}
      >
        <Icon size={14} aria-hidden /> {departure} {objective && t(texts[objective])}
      </ChoiceChip>
      {!isShown && (
        <IconButton
          size={24}
          icon={X}
          label={t(texts.deleteDeparture, { departure })}
          disabled={disabled}
          onClick={() => deleteDeparture(run.id)}
        />
      )}
    </span>
  );
}
