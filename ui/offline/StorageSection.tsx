/*
 * Shows how much browser storage is used and what it holds, and lets the sailor clear it. The
 * figures come from independent sources: the shared cache statistics, the storage estimate, the
 * GRIB list and stored responses. One effect asks for them on opening and again whenever the
 * revision or the result of a clearing changes. Clearing raises the revision itself, so other
 * views that depend on it look again as well.
 */
import { Button, Group, Stack } from '@mantine/core';
import { Trash2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { API_CACHE, PRELOAD_CACHE, TILE_CACHE } from '../../common/responseCaches';
import { PROTECTED_AREAS_QUERY } from '../charts/protected/protectedArea';
import { useIsRegulationDataAvailable } from '../charts/regulations/useRegulationZones';
import { formatCount } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Figures } from '../core/kit/Figures';
import { formatBytes } from '../core/kit/formatBytes';
import { Section } from '../core/kit/Panel';
import { confirmed } from '../core/kit/questions';
import { Notice } from '../core/kit/signals';
import { hasStoredResponse } from '../core/net/ask';
import { totalOf, useOfflineStatus } from '../core/net/useOfflineStatus';
import { listCachedGribs } from '../weather/grib/files/gribCache';
import { clearCaches } from './clearCaches';
import { storageSpace } from './storageSpace';
import { offline as texts } from './texts';
import { useOfflinePreparation } from './useOfflinePreparation';

/** Size and contents of the browser's storage for use without a network, with a button that clears it. */
export function StorageSection() {
  const t = useText();
  const stats = useOfflineStatus((s) => s.cacheStats);
  const refreshStats = useOfflineStatus((s) => s.refreshStats);
  const revision = useOfflinePreparation((s) => s.revision);
  const [space, setSpace] = useState<StorageEstimate | null>(null);
  // Null means that the number isn't known, either because the list is still being read or because
  // reading failed. A count of 0 means that there are no files.
  const [gribFiles, setGribFiles] = useState<number | null>(null);
  const [hasAreas, setHasAreas] = useState<boolean | null>(null);
  const hasRules = useIsRegulationDataAvailable();
  const [result, setResult] = useState<'clearSuccess' | 'clearError' | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: counted again after each preparation and clearing
  useEffect(() => {
    // The requests run side by side and none waits for another, so each figure appears as soon as
    // it is there.
    void refreshStats();
    void storageSpace().then(setSpace, () => setSpace(null));
    void listCachedGribs().then(
      (files) => setGribFiles(files.length),
      () => setGribFiles(null),
    );
    void hasStoredResponse('protectedAreas', PROTECTED_AREAS_QUERY).then(setHasAreas);
  }, [revision, result]);

  // Asks first, then clears, then reports. A refusal returns before anything has changed.
  async function clear() {
    const sure = await confirmed({
      title: t(texts.clearTitle),
      body: t(texts.clearBody),
      action: t(texts.clearCaches),
      refusal: t(texts.keep),
      destroys: true,
    });
    if (!sure) return;
    // Removes the notice of an earlier clearing, so that it isn't taken for the outcome of this
    // one.
    setResult(null);
    // Both outcomes are handled, so the line after this runs after a failure too. Some caches may
    // already be gone by then, and the figures have to be counted again.
    await clearCaches().then(
      () => setResult('clearSuccess'),
      () => setResult('clearError'),
    );
    // Reaches beyond this section: the route cards and the list of stored tiles depend on the same
    // number. The `result` state would only refresh the figures here.
    useOfflinePreparation.setState((s) => ({ revision: s.revision + 1 }));
  }

  // Keeps three states apart: null stays without a text, so an unfinished check isn't shown as
  // "not cached".
  const cachedText = (isCached: boolean | null) =>
    isCached === null ? null : t(texts[isCached ? 'cached' : 'notCached']);
  // Tests for undefined rather than for a falsy value, so that 0 bytes is still shown as a size.
  const bytes = (value: number | undefined) => (value === undefined ? null : formatBytes(value));
  const seenTiles = stats?.[TILE_CACHE];
  const preloadedTiles = stats?.[PRELOAD_CACHE];
  // Adds up only when both caches have been counted: 120 seen and 30 preloaded tiles give 150. If
  // one count is missing, there is no figure rather than one that is too low.
  const tiles = seenTiles !== undefined && preloadedTiles !== undefined ? seenTiles + preloadedTiles : null;
  return (
    <Section title={t(texts.storage)}>
      <Stack gap="sm">
        <Figures
          figures={[
            { label: t(texts.used), value: bytes(space?.usage) },
            { label: t(texts.quota), value: bytes(space?.quota) },
            { label: t(texts.swCached), value: stats && formatCount(totalOf(stats)) },
          ]}
        />
        <Figures
          figures={[
            { label: t(texts.tiles), value: tiles && formatCount(tiles) },
            { label: t(texts.weatherCache), value: stats?.[API_CACHE] ?? null },
            { label: t(texts.gribFiles), value: gribFiles },
          ]}
        />
        <Figures
          figures={[
            { label: t(texts.ampZones), value: cachedText(hasAreas) },
            { label: t(texts.pingRegulations), value: cachedText(hasRules) },
          ]}
        />
        <Group>
          <Button leftSection={<Trash2 size={16} />} onClick={clear}>
            {t(texts.clearCaches)}
          </Button>
        </Group>
        {result && <Notice signal={result === 'clearSuccess' ? 'good' : 'danger'} title={t(texts[result])} />}
      </Stack>
    </Section>
  );
}
