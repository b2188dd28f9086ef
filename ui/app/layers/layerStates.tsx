/*
 * Turns the states of the layers' data into short messages, below a switch and at the edge of the
 * chart. Views report their state, `combinedState` reduces the states of several views to one, and
 * `describeState` words it or returns null if there is nothing to tell. Both displays share that
 * wording and `CONDITIONS`, and use the current time from `useNow` to tell the age of old data.
 */
import { Button } from '@mantine/core';
import { useEffect, useMemo, useState } from 'react';
import { formatRoughAge } from '../../core/i18n/durations';
import { defineTexts, type TextLookup, useText } from '../../core/i18n/texts';
import { type PartFailure, useFailureReason } from '../../core/kit/Boundary';
import { type Condition, StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { combinedState, useViewStates } from '../../core/session/useViewStates';
import { layers, viewsOf } from '../features';
import styles from './layers.module.css';

/**
 * `loading`, `nothing` and `failed` are looked up by the phase of an answer, so these keys must
 * match the phase names.
 */
const states = defineTexts({
  loading: ['Fetching the data…', 'Chargement des données…'],
  nothing: ['Nothing known here', 'Rien de connu ici'],
  failed: ['unavailable', 'indisponible'],
  old: ['{{age}} old', 'il y a {{age}}'],
  others: {
    one: ['+{{count}} more', '+{{count}} autre'],
    other: ['+{{count}} more', '+{{count}} autres'],
  },
});

const MINUTE_MS = 60_000;

const ageText = (ms: number, t: TextLookup) => t(states.old, { age: formatRoughAge(ms) });

/**
 * `ready` maps to a warning because ready data without a description, such as current data, is
 * dropped before this lookup.
 */
const CONDITIONS = { loading: 'starting', nothing: 'off', failed: 'failed', ready: 'warning' } as const;

/** Describes the state of a layer's data; null if the data is current. */
function describeState(state: AnswerState, now: number, t: TextLookup): string | null {
  // A specific reason takes precedence over the general text for the phase.
  if ('reason' in state && state.reason) return t(state.reason);
  if (state.phase !== 'ready') return t(states[state.phase]);
  // Old data whose time of fetching is unknown gets no description, as its age can't be computed.
  return state.isOld && state.fetchedAt !== null ? ageText(now - state.fetchedAt, t) : null;
}

/**
 * The `failed` view of a layer with a switch: reports the error as the layer's state, which is shown below its switch.
 */
export function BrokenLayer(failure: PartFailure) {
  const reason = useFailureReason(failure);
  // Memoized so that the reported object stays the same between renders until the reason changes.
  const state = useMemo(() => ({ phase: 'failed', reason }) as const, [reason]);
  useReportState(state, failure.retry);
  return null;
}

/** The state of a layer's data, below its switch: loading, old, failed or empty. Nothing while the data is current. */
export function LayerState({ switchKey }: { switchKey: string }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const views = useViewStates();
  const viewStates = viewsOf(switchKey).map(({ id }) => views[id]);
  // One switch may control several views. `Object.assign` skips views that have no state yet, and
  // yields an empty object if there are none.
  const combined = combinedState(Object.assign({}, ...viewStates));
  const description = combined && describeState(combined.state, now, t);
  if (!combined || !description) return null;
  return (
    <div className={styles.state}>
      <StateMark condition={CONDITIONS[combined.state.phase]}>{description}</StateMark>
      {combined.state.phase === 'failed' && combined.retry && (
        <Button size="compact-xs" flex="none" onClick={combined.retry}>
          {t(common.tryAgain)}
        </Button>
      )}
    </div>
  );
}

const MAX_NOTES = 3;
/** Conditions by severity, the worst first. */
const SEVERITY = ['failed', 'warning', 'starting', 'off'];

/** One line at the chart's edge that names the layers whose data is old, loading, failed or missing. */
export function LayerNotes() {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const views = useViewStates();
  // The default `{}` allows for layers without a switch. A layer with neither a name nor a label
  // gets no note.
  const notes = layers.flatMap(({ id, name, switch: { label } = {} }) => {
    const { state } = combinedState(views[id]) ?? {};
    const layer = name ?? label;
    const reason = layer && state && describeState(state, now, t);
    if (!reason) return [];
    // A long reason for a failure is left to the tooltip, and the line just says "unavailable"; a
    // failure marked `isShort` shows its reason directly.
    const summary = state.phase === 'failed' && !state.isShort ? t(states.failed) : reason;
    const text = `${t(layer)}${t(common.colon)} ${summary}`;
    return { id, reason, condition: CONDITIONS[state.phase], text };
  });
  if (notes.length === 0) return null;
  // Must precede the cut to `MAX_NOTES`, so that the worst remain visible. Five notes give the
  // three most severe and "+2 more"; equal ones keep the order of `layers`.
  notes.sort((a, b) => SEVERITY.indexOf(a.condition) - SEVERITY.indexOf(b.condition));
  return (
    <div className={styles.notes} role="status">
      {notes.slice(0, MAX_NOTES).map(({ id, condition, reason, text }) => (
        <LayerNote key={`${id} ${condition}`} condition={condition} reason={reason}>
          {text}
        </LayerNote>
      ))}
      {notes.length > MAX_NOTES && t(states.others, { count: notes.length - MAX_NOTES })}
    </div>
  );
}

/** A loading state is only shown after this delay. */
const LOADING_DELAY_MS = 1000;

interface LayerNoteProps {
  condition: Condition;
  reason: string;
  children: string;
}

function LayerNote({ condition, reason, children }: LayerNoteProps) {
  // Anything but loading shows at once. The parent's key contains the condition, so a change from
  // loading to failed mounts a new note and evaluates this again.
  const [isDue, setIsDue] = useState(condition !== 'starting');
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(true), LOADING_DELAY_MS);
    // If loading ends within the delay, the note is unmounted and never appears.
    return () => clearTimeout(timer);
  }, []);
  return (
    isDue && (
      <Tooltip content={reason} position="top">
        <span>
          <StateMark condition={condition}>{children}</StateMark>
        </span>
      </Tooltip>
    )
  );
}
