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

const CONDITIONS = { loading: 'starting', nothing: 'off', failed: 'failed', ready: 'warning' } as const;

/** What to say of a layer; null while all that it shows is new. */
function wordsFor(state: AnswerState, now: number, t: TextLookup): string | null {
  if ('reason' in state && state.reason) return t(state.reason);
  if (state.phase !== 'ready') return t(states[state.phase]);
  return state.isOld && state.fetchedAt !== null ? ageText(now - state.fetchedAt, t) : null;
}

/** A layer that broke says so where it is switched on, as one does that has no data. */
export function BrokenLayer(failure: PartFailure) {
  const reason = useFailureReason(failure);
  const state = useMemo(() => ({ phase: 'failed', reason }) as const, [reason]);
  useReportState(state, failure.retry);
  return null;
}

/** Below the switch of a layer that is on: what is not as it should be, or not there yet. */
export function LayerState({ switchKey }: { switchKey: string }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const views = useViewStates();
  const told = viewsOf(switchKey).map(({ id }) => views[id]);
  const shown = combinedState(Object.assign({}, ...told));
  const words = shown && wordsFor(shown.state, now, t);
  if (!shown || !words) return null;
  return (
    <div className={styles.state}>
      <StateMark condition={CONDITIONS[shown.state.phase]}>{words}</StateMark>
      {shown.state.phase === 'failed' && shown.retry && (
        <Button size="compact-xs" flex="none" onClick={shown.retry}>
          {t(common.tryAgain)}
        </Button>
      )}
    </div>
  );
}

const MOST_NOTES = 3;
const GRAVEST_FIRST = ['failed', 'warning', 'starting', 'off'];

/** One line at the chart's edge: which of the layers on it are old, late, failed or without data. */
export function LayerNotes() {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const views = useViewStates();
  const notes = layers.flatMap(({ id, name, switch: { label } = {} }) => {
    const { state } = combinedState(views[id]) ?? {};
    const layer = name ?? label;
    const reason = layer && state && wordsFor(state, now, t);
    if (!reason) return [];
    const words = state.phase === 'failed' && !state.isShort ? t(states.failed) : reason;
    return { id, reason, condition: CONDITIONS[state.phase], text: `${t(layer)}${t(common.colon)} ${words}` };
  });
  if (notes.length === 0) return null;
  notes.sort((a, b) => GRAVEST_FIRST.indexOf(a.condition) - GRAVEST_FIRST.indexOf(b.condition));
  return (
    <div className={styles.notes} role="status">
      {notes.slice(0, MOST_NOTES).map(({ id, condition, reason, text }) => (
        <LayerNote key={`${id} ${condition}`} condition={condition} reason={reason}>
          {text}
        </LayerNote>
      ))}
      {notes.length > MOST_NOTES && t(states.others, { count: notes.length - MOST_NOTES })}
    </div>
  );
}

/** Delay before a loading state is shown. */
const LATE_MS = 1000;

interface LayerNoteProps {
  condition: Condition;
  reason: string;
  children: string;
}

function LayerNote({ condition, reason, children }: LayerNoteProps) {
  const [isDue, setIsDue] = useState(condition !== 'starting');
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(true), LATE_MS);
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
