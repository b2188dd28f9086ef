/*
 * Shows the stored crossing summaries as collapsible items, each with its figures, its report and
 * buttons for replay and deletion. The list comes from the `useCrossingSummaries` store, so a
 * deletion, an undo or a change taken over from another window shows up without further wiring. A
 * summary holds figures but no positions, so a replay first reads the log entries back by session
 * id.
 */
import { Play, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { formatCount, formatDate, formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { IconButton } from '../../core/kit/IconButton';
import { Section } from '../../core/kit/Panel';
import { Notice } from '../../core/kit/signals';
import { offerUndo } from '../../core/kit/undo';
import { logEntriesForSession } from '../automatic/logbook';
import { replay, crossing as texts } from '../logbookTexts';
import { useCrossingReplay } from '../replay/useCrossingReplay';
import { crossingReport } from './crossingReport';
import styles from './crossings.module.css';
import { LearnFromCrossing } from './LearnFromCrossing';
import { type CrossingSummary, useCrossingSummaries } from './useCrossingSummaries';

/** The list of past crossings, the passages that the automatic logbook has recorded, newest first. */
export function CrossingHistory() {
  const t = useText();
  const summaries = useCrossingSummaries((s) => s.summaries);
  if (summaries.length === 0) return null;
  return (
    <Section title={t(texts.history)}>
      {summaries.map((summary) => (
        <CrossingHistoryItem key={summary.id} summary={summary} />
      ))}
    </Section>
  );
}

function CrossingHistoryItem({ summary }: { summary: CrossingSummary }) {
  const t = useText();
  const language = useContentLanguage();
  const { id, sessionId, createdAt, stats } = summary;
  // Set when a replay finds too few entries, and never reset while the item is mounted.
  const [areEntriesMissing, setEntriesMissing] = useState(false);
  const date = formatDate(Date.parse(createdAt), { day: 'numeric', month: 'short', year: 'numeric' });
  // Deletes at once, without a question. The closure keeps the whole summary, report included, so
  // that undo can put it back at its place by `createdAt`.
  function remove() {
    const { deleteSummary, restoreSummary } = useCrossingSummaries.getState();
    deleteSummary(id);
    offerUndo({ text: texts.deleted }, () => restoreSummary(summary));
  }
  return (
    <details open className={styles.crossing}>
      <summary>
        <b>{date}</b>
        <span>{formatCount(stats.totalDistanceNm)} NM</span>
        <span>{formatWithUnit(stats.durationHours, 'h', 0)}</span>
        <span className={styles.actions}>
          {sessionId && (
            <IconButton
              icon={Play}
              label={t(replay.replay)}
              onClick={async (event) => {
                // A click inside `<summary>` toggles the `<details>` by default. This must come
                // before the `await`: once the event has been dispatched, its default can no
                // longer be prevented.
                event.preventDefault();
                const entries = await logEntriesForSession(sessionId);
                // One position gives no track to replay, so a single entry is treated like none
                // and the notice appears.
                if (entries.length > 1) useCrossingReplay.getState().start(entries);
                else setEntriesMissing(true);
              }}
            />
          )}
          <IconButton
            icon={Trash2}
            label={t(texts.delete)}
            onClick={(event) => {
              event.preventDefault(); // otherwise the click would also collapse the crossing
              remove();
            }}
          />
        </span>
      </summary>
      {areEntriesMissing && <Notice signal="info">{t(texts.gone)}</Notice>}
      <AiMarkdownText text={crossingReport(summary, language)} />
      <LearnFromCrossing sessionId={sessionId} />
    </details>
  );
}
