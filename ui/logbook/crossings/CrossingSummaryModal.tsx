import { Button, Group, Modal, Stack } from '@mantine/core';
import { useEffect, useMemo, useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Figures } from '../../core/kit/Figures';
import { Waiting } from '../../core/kit/phases';
import { common } from '../../core/kit/texts';
import type { Polar } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';
import { useCrossingReplay } from '../replay/useCrossingReplay';
import { replay, crossing as texts } from '../texts';
import { streamCrossingReport } from './crossingReport';
import { type CrossingStats, computeCrossingStats, computePolarEfficiency } from './crossingStats';
import { useCrossingSummaries } from './useCrossingSummaries';

interface CrossingSummaryModalProps {
  /** All of the crossing, the oldest first. */
  entries: readonly LogEntry[];
  sessionId: string;
  polar: Polar | null;
  onClose: () => void;
}

/** Sums up the crossing that has just ended, and keeps the summary if the sailor wants to. */
export function CrossingSummaryModal({ entries, sessionId, polar, onClose }: CrossingSummaryModalProps) {
  const t = useText();
  const language = useContentLanguage();
  const stats = useMemo(() => computeCrossingStats(entries), [entries]);
  const comparison = useMemo(() => polar && computePolarEfficiency(entries, polar), [entries, polar]);
  const [narrative, setNarrative] = useState('');
  const [isWriting, setWriting] = useState(true);
  const [isSaved, setSaved] = useState(false);
  useEffect(() => {
    const closed = new AbortController();
    setNarrative('');
    setWriting(true);
    streamCrossingReport(stats, comparison, language, closed.signal, setNarrative)
      .then(() => setWriting(false))
      .catch(() => {}); // closed, or begun anew
    return () => closed.abort();
  }, [stats, comparison, language]);

  function save() {
    const now = new Date();
    useCrossingSummaries.getState().addSummary({
      id: `crossing-${now.getTime()}`,
      ...{ sessionId, stats, polarComparison: comparison, narrative },
      createdAt: now.toISOString(),
    });
    setSaved(true);
  }

  return (
    <Modal
      opened
      onClose={onClose}
      closeButtonProps={{ 'aria-label': t(common.close) }}
      title={t(texts.title)}
      size={560}
    >
      <Stack gap="sm">
        <StatTiles stats={stats} efficiency={comparison?.avgEfficiency ?? null} />
        {narrative ? <AiMarkdownText text={narrative} /> : <Waiting>{t(texts.generating)}</Waiting>}
      </Stack>
      <Group justify="flex-end" gap="sm" mt="md">
        <Button
          onClick={() => {
            useCrossingReplay.getState().start(entries);
            onClose();
          }}
        >
          {t(replay.replay)}
        </Button>
        <Button onClick={onClose}>{t(texts.close)}</Button>
        <Button variant="filled" disabled={isWriting || isSaved} onClick={save}>
          {t(isSaved ? texts.saved : texts.save)}
        </Button>
      </Group>
    </Modal>
  );
}

/** From here on a boat has sailed well. */
const GOOD_PERCENT = 80;

function StatTiles({ stats, efficiency }: { stats: CrossingStats; efficiency: number | null }) {
  const t = useText();
  const tile = (label: string, value: number | null, decimals: number, unit: string) => ({
    label,
    value: value === null ? null : formatNumber(value, decimals),
    unit,
  });
  const wind = [
    tile(t(texts.avgWind), stats.avgWindSpeed, 0, 'kts'),
    tile(t(texts.maxWind), stats.maxWindSpeed, 0, 'kts'),
  ];
  const polar = tile(t(texts.polarEfficiency), efficiency, 0, '%');
  return (
    <>
      <Figures
        figures={[
          tile(t(texts.distance), stats.totalDistanceNm, 1, 'nm'),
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
