/*
 * Shows a crossing's figures at once and streams its written report below them. The effect passes
 * each piece of text to local state for display and, when the stream ends, stores the last one
 * through `describe`, where the history finds it. The replay button hands the entries over to the
 * replay store and closes the dialog.
 */
import { Button, Group, Stack, Text } from '@mantine/core';
import { useEffect, useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Dialog } from '../../core/kit/Dialog';
import { Figures } from '../../core/kit/Figures';
import { Waiting } from '../../core/kit/phases';
import { replay, crossing as texts } from '../logbookTexts';
import { useCrossingReplay } from '../replay/useCrossingReplay';
import { crossingReport, streamCrossingReport } from './crossingReport';
import type { CrossingStats } from './crossingStats';
import { LearnFromCrossing } from './LearnFromCrossing';
import type { SavedCrossing } from './saveCrossing';
import { useCrossingSummaries } from './useCrossingSummaries';

interface CrossingSummaryModalProps extends SavedCrossing {
  onClose: () => void;
}

/** The dialog after a crossing, with figures and a written report. Closing it doesn't stop the report, which is saved. */
export function CrossingSummaryModal({ summary, entries, onClose }: CrossingSummaryModalProps) {
  const t = useText();
  const language = useContentLanguage();
  const { id, sessionId, stats, polarComparison: comparison } = summary;
  // Begins empty although `summary.narrative` already holds the sentences made of figures, so the
  // waiting line shows until the first text arrives.
  const [narrative, setNarrative] = useState('');
  // `stats` and `comparison` are compared by identity. A parent that passes a rebuilt summary,
  // even with equal figures, starts another report, and so does a change of language.
  useEffect(() => {
    // Mirrors the state, because `then` would see only the `narrative` of the render in which the
    // effect began.
    let report = '';
    setNarrative('');
    const neverAborted = new AbortController().signal; // the report is saved even if the dialog closes first
    // Each call brings the whole text so far, so it replaces the state instead of being appended.
    // If the stream rejects, `describe` isn't reached and the stored sentences stay as the report.
    // If the crossing has been deleted meanwhile, `describe` finds no matching id and doesn't
    // bring it back.
    streamCrossingReport(stats, comparison, language, neverAborted, (text) => {
      report = text;
      setNarrative(text);
    })
      .then(() => useCrossingSummaries.getState().describe(id, report))
      .catch((error) => console.error('[logbook]', error));
  }, [id, stats, comparison, language]);

  // The hint about waves needs both a missing comparison and entries that all lack a wave height;
  // a single known height hides it. The narrative goes through `crossingReport` because the
  // fallback without a model arrives in English and is translated there.
  return (
    <Dialog onClose={onClose} title={t(texts.title)} size={480}>
      <Stack gap="sm">
        <StatTiles stats={stats} efficiency={comparison?.avgEfficiency ?? null} />
        {!comparison && entries.every(({ waveHeight }) => waveHeight == null) && (
          <Text size="sm" c="dimmed">
            {t(texts.noEfficiency)}
          </Text>
        )}
        <LearnFromCrossing sessionId={sessionId} />
        {narrative ? (
          <AiMarkdownText text={crossingReport({ ...summary, narrative }, language)} />
        ) : (
          <Waiting>{t(texts.generating)}</Waiting>
        )}
      </Stack>
      <Group justify="flex-end" gap="sm" mt="md">
        <Text size="sm" c="dimmed" flex={1}>
          {t(texts.kept)}
        </Text>
        <Button
          onClick={() => {
            // The entries are already in memory, so unlike in the history nothing has to be read
            // or counted: `saveCrossing` returns null for fewer than two.
            useCrossingReplay.getState().start(entries);
            onClose();
          }}
        >
          {t(replay.replay)}
        </Button>
        <Button onClick={onClose}>{t(texts.close)}</Button>
      </Group>
    </Dialog>
  );
}

/** Percentage of the polar's speed from which on the figure is green. */
const GOOD_PERCENT = 80;

function StatTiles({ stats, efficiency }: { stats: CrossingStats; efficiency: number | null }) {
  const t = useText();
  // Tests for null, not for falsy values, so a measured 0 stays a figure. `maxSpeedKts` is the
  // exception: there 0 means that no speed was logged, hence its `|| null` below.
  const tile = (label: string, value: number | null, decimals: number, unit: string) => ({
    label,
    value: value === null ? null : formatNumber(value, decimals),
    unit,
  });
  // Mean and maximum come from the same range and are null together, so testing `avgWindSpeed` is
  // enough to decide on the second row.
  const wind = [
    tile(t(texts.avgWind), stats.avgWindSpeed, 0, 'kts'),
    tile(t(texts.maxWind), stats.maxWindSpeed, 0, 'kts'),
  ];
  // The colour depends on the unrounded efficiency: 80 is green, 79.6 is not.
  const polar = tile(t(texts.polarEfficiency), efficiency, 0, '%');
  return (
    <>
      <Figures
        figures={[
          tile(t(texts.distance), stats.totalDistanceNm, 1, 'NM'),
          tile(t(texts.duration), stats.durationHours, 1, 'h'),
          tile(t(texts.avgSpeed), stats.avgSpeedKts, 1, 'kts'),
          tile(t(texts.maxSpeed), stats.maxSpeedKts || null, 1, 'kts'),
        ]}
      />
      {(stats.avgWindSpeed !== null || efficiency !== null) && (
        <Figures
          figures={[
            ...wind.filter(({ value }) => value !== null),
            ...(efficiency === null
              ? []
              : [{ ...polar, scale: efficiency >= GOOD_PERCENT ? 'var(--good)' : undefined }]),
          ]}
        />
      )}
    </>
  );
}
