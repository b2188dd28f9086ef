/*
 * Offers to learn from a crossing and, once that has been done, shows the outcome in place of the
 * button. What appears depends on the shared polar selection and on the local `result` of the last
 * attempt. `learn` finds the polar to correct, asks before another polar's record is replaced, and
 * only then reads the log entries and passes them on.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { confirmed } from '../../core/kit/questions';
import { Notice } from '../../core/kit/signals';
import {
  learnFromCrossing,
  polarToCorrect,
  recordOfOtherBoat,
} from '../../routing/polar/learning/learnFromCrossing';
import { SelectLearnedPolar } from '../../routing/polar/learning/SelectLearnedPolar';
import { usePolarSelection } from '../../routing/polar/usePolarSelection';
import { logEntriesForSession } from '../automatic/logbook';
import { learning as texts } from '../logbookTexts';
import styles from './crossings.module.css';

/** The button that corrects the chosen polar with the speeds logged on a crossing. Each crossing counts once. */
export function LearnFromCrossing({ sessionId }: { sessionId: string | null }) {
  const t = useText();
  const hasPolar = usePolarSelection((s) => polarToCorrect(s) !== null);
  // Read from the store, so a crossing used earlier is still recognised after a remount. `result`
  // is null then, and the notice has no counts.
  const isUsed = usePolarSelection((s) => !!s.learnedPolar?.crossings.includes(sessionId ?? ''));
  const [result, setResult] = useState<{ count: number; all: number } | null>(null);
  // Must stay below the hooks, which have to run in the same order on each render.
  if (!sessionId || !hasPolar) return null;

  // Takes the session as a parameter because the null check above doesn't narrow `sessionId`
  // inside a hoisted function.
  async function learn(session: string) {
    const { learnedPolar, ...state } = usePolarSelection.getState();
    const base = polarToCorrect({ learnedPolar, ...state });
    if (!base) return;
    const otherPolar = recordOfOtherBoat(learnedPolar, base);
    // The question is asked only if there is another polar's record to lose; otherwise `||` skips
    // it.
    const isAgreed =
      !otherPolar ||
      (await confirmed({
        title: t(texts.otherBase),
        body: t(texts.otherBaseBody, {
          former: otherPolar.basePolarName,
          count: otherPolar.totalObservations,
          name: base.name,
        }),
        action: t(texts.begin),
        refusal: t(texts.keepFormer),
      }));
    if (!isAgreed) return;
    const entries = await logEntriesForSession(session);
    setResult({ count: learnFromCrossing({ sessionId: session, entries }, base), all: entries.length });
  }

  // Comes before `isUsed`, so an attempt in which no entry counted is explained and not reported
  // as a success.
  if (result?.count === 0)
    return (
      <Notice signal="info" title={t(texts.nothing)}>
        {t(texts.nothingWhy)}
      </Notice>
    );
  if (isUsed)
    return (
      <Notice signal="good" title={t(texts.learned)} action={<SelectLearnedPolar />}>
        {result && t(texts.counted, result)}
      </Notice>
    );
  return (
    <div className={styles.learning}>
      <Button onClick={() => void learn(sessionId)}>{t(texts.learn)}</Button>
      <span>{t(texts.notUnderEngine)}</span>
    </div>
  );
}
