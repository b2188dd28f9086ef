/*
 * Shows the saved analyses in a fold, either as a list or as one opened entry. The entries come
 * from the store in useAnalysisHistory, which this component reads but doesn't load: RouteAnalysis
 * does that. Opening an entry just sets its id in local state, while removing one or all goes
 * through the store's functions, which offer undo. An opened text passes through stripRouteLines
 * and then withoutAdvice before it is displayed.
 */
import { Button } from '@mantine/core';
import { Trash2, X } from 'lucide-react';
import { useState } from 'react';
import { invalidReasonOf } from '../../briefing/useWrittenBriefing';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Fold } from '../../core/kit/Fold';
import { IconButton } from '../../core/kit/IconButton';
import { Row, RowButton } from '../../core/kit/lists';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { analysis as texts } from '../agentTexts';
import { stripRouteLines } from '../plan/proposals';
import {
  type AnalysisHistoryEntry,
  clearAnalysisHistory,
  deleteAnalysisHistory,
  useAnalysisHistory,
  withoutAdvice,
} from './useAnalysisHistory';

/**
 * The list of saved analyses, of all routes. Their advice to leave or to wait is left out, because it held only when it was
 * written. `madeFor` is the key of the active route's waypoints and departure.
 */
export function AnalysisHistory({ madeFor }: { madeFor: string }) {
  const t = useText();
  const language = useContentLanguage();
  // Null, before loading, counts as empty here. The fallback stands outside the selector, because
  // a new array made inside it would look like a changed value at each read.
  const entries = useAnalysisHistory((s) => s.entries) ?? [];
  const [openId, setOpenId] = useState<string | null>(null);
  // Looked up at each render instead of being kept in state: if the open entry leaves the store,
  // this is undefined and the list shows again.
  const openEntry = entries.find(({ id }) => id === openId);
  // Must stay below the hooks, which React needs in the same order at each render.
  if (entries.length === 0) return null;
  const titleOf = ({ routeName, timestamp }: AnalysisHistoryEntry) =>
    `${routeName} · ${dayAndClockText(Date.parse(timestamp), language)}`;
  return (
    <Fold head={t(texts.history)}>
      {openEntry ? (
        <>
          <Row actions={<IconButton icon={X} label={t(texts.back)} onClick={() => setOpenId(null)} />}>
            <b>{titleOf(openEntry)}</b>
          </Row>
          <SavedAnalysis entry={openEntry} madeFor={madeFor} />
        </>
      ) : (
        <>
          {entries.map((entry) => (
            <Row
              key={entry.id}
              actions={
                <IconButton
                  icon={Trash2}
                  label={t(texts.remove, { title: titleOf(entry) })}
                  onClick={() => deleteAnalysisHistory(entry.id)}
                />
              }
            >
              <RowButton onClick={() => setOpenId(entry.id)}>
                {titleOf(entry)} · {t(texts.waypoints, { count: entry.waypointCount })}
              </RowButton>
            </Row>
          ))}
          <Button size="xs" onClick={clearAnalysisHistory}>
            {t(texts.clearHistory)}
          </Button>
        </>
      )}
    </Fold>
  );
}

/** One saved analysis, with a warning if it is outdated, or about another route or departure than the active one. */
function SavedAnalysis({ entry, madeFor }: { entry: AnalysisHistoryEntry; madeFor: string }) {
  const t = useText();
  // The entry's own id names the analysis, so it is replaced by the key it was made for, which can
  // be compared with the active route's.
  const outdatedReason = invalidReasonOf({ ...entry, id: entry.madeFor }, madeFor, useNow(60_000));
  return (
    <>
      {outdatedReason && <Notice signal="warn">{t(texts.noLongerHolds, { why: t(outdatedReason) })}</Notice>}
      <AiMarkdownText text={withoutAdvice(stripRouteLines(entry.text))} highlightsVerdicts={false} />
    </>
  );
}
