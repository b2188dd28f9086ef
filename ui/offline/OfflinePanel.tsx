import { Button, Checkbox, Group, Stack } from '@mantine/core';
import { ShipWheel, Trash2 } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { API_CACHE, PRELOAD_CACHE, TILE_CACHE } from '../../common/responseCaches';
import { type ChartedWay, chartedWay } from '../charts/charted/chartedWay';
import { useCharts } from '../charts/charted/useCharts';
import { PROTECTED_AREAS_QUERY } from '../charts/protected/protectedArea';
import { useIsRegulationDataAvailable } from '../charts/regulations/useRegulationZones';
import { asyncEffect } from '../core/asyncEffect';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { type Text, useText } from '../core/i18n/texts';
import { dayAndClockText, formatUpdatedAgo } from '../core/i18n/times';
import { Figures } from '../core/kit/Figures';
import { formatBytes } from '../core/kit/formatBytes';
import { Card } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { confirmed } from '../core/kit/questions';
import { Notice, StateMark } from '../core/kit/signals';
import { useNow } from '../core/kit/useNow';
import { hasStoredAnswer } from '../core/net/ask';
import { totalOf, useOfflineStatus } from '../core/net/useOfflineStatus';
import { showTab } from '../core/session/useSidebar';
import type { UserRoute } from '../planning/routes/userRoute';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { listCachedGribs } from '../weather/grib/files/gribCache';
import { clearCaches } from './clearCaches';
import { isOld, isReady, lookOnBoard, neededUntil, type OnBoard } from './onBoard';
import { Preparing, prepareIfSure } from './Preparing';
import { mayFetchMap } from './routeTiles';
import { storageSpace } from './storageSpace';
import { offline as texts } from './texts';
import { useOfflinePreparation } from './useOfflinePreparation';

/** Gets the routes ready for a passage without a network, and tells what is on board for them. */
export function OfflinePanel() {
  const t = useText();
  const allRoutes = useUserRoutes((s) => s.routes);
  const [leftOut, setLeftOut] = useState<ReadonlySet<string>>(new Set());
  const job = useOfflinePreparation((s) => s.job);
  const routes = allRoutes.filter(({ waypoints }) => waypoints.length > 1);
  const chosen = routes.filter(({ id }) => !leftOut.has(id));

  const toggle = (id: string) =>
    setLeftOut((before) => {
      const next = new Set(before);
      if (!next.delete(id)) next.add(id);
      return next;
    });

  return (
    <>
      <Section title={t(texts.title)}>
        <Stack gap="sm">
          <div>{t(texts.help)}</div>
          {routes.length === 0 && <Empty icon={ShipWheel}>{t(texts.noRouteError)}</Empty>}
          {routes.map((route) => (
            <RouteOnBoard
              key={route.id}
              route={route}
              isChosen={!leftOut.has(route.id)}
              onToggle={() => toggle(route.id)}
            />
          ))}
          {routes.length > 0 && !mayFetchMap() && <ChartsWithoutTiles routes={routes} />}
          {!job && (
            <Group>
              <Button
                variant="filled"
                color="blue"
                disabled={chosen.length === 0}
                onClick={() => void prepareIfSure(chosen)}
              >
                {t(texts.prepareButton)}
              </Button>
            </Group>
          )}
          <Preparing />
        </Stack>
      </Section>
      <Storage />
    </>
  );
}

/** What is there for a route; null while it is being looked up. */
function useOnBoard({ waypoints }: UserRoute): OnBoard | null {
  const runs = useOfflinePreparation((s) => s.runs);
  const [found, setFound] = useState<OnBoard | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each preparation there is more
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const onBoard = await lookOnBoard(waypoints, signal);
        if (!signal.aborted) setFound(onBoard);
      }),
    [waypoints, runs],
  );
  return found;
}

/** What the sailor's charts have of some routes, one after the other: those on the map, or all; null until it is known. */
function useChartedWays(routes: readonly UserRoute[], which: 'all' | 'shown'): readonly ChartedWay[] | null {
  const charts = useCharts(which);
  const [ways, setWays] = useState<readonly ChartedWay[] | null>(null);
  const key = JSON.stringify(routes.map(({ waypoints }) => waypoints.map(({ lat, lng }) => [lat, lng])));
  useEffect(() => {
    const lines = (JSON.parse(key) as [number, number][][]).map((line) =>
      line.map(([lat, lng]) => ({ lat, lng })),
    );
    return asyncEffect(async (signal) => {
      const charted = await Promise.all(lines.map((line) => chartedWay(line, charts))).catch(() => null); // the coast layer tells why
      if (!signal.aborted) setWays(charted);
    });
  }, [key, charts]);
  return ways;
}

const percentOf = (share: number) => Math.floor(100 * share);

type Row = readonly [Text, string];
const row = (filled: Row | false | null): Row[] => (filled ? [filled] : []);

interface RouteOnBoardProps {
  route: UserRoute;
  isChosen: boolean;
  onToggle(): void;
}

function RouteOnBoard({ route, isChosen, onToggle }: RouteOnBoardProps) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(60_000);
  const onBoard = useOnBoard(route);
  const routes = useMemo(() => [route], [route]);
  const share = useChartedWays(routes, 'shown')?.[0]?.share ?? 0;
  const hiddenShare = useChartedWays(routes, 'all')?.[0]?.share ?? 0;
  const untilMs = neededUntil(route.waypoints, now);
  const weather = (good: Text, cameAt: number | undefined, endMs = 0) => {
    if (cameAt === undefined) return t(texts.notCached);
    const values = { age: formatUpdatedAgo(cameAt, now), end: dayAndClockText(endMs, language) };
    if (endMs <= now) return t(texts.forecastOver, values);
    if (isOld(cameAt, now)) return t(texts.forecastOld, values);
    return t(endMs < untilMs ? texts.forecastShort : good, values);
  };
  const rows: readonly Row[] = onBoard
    ? [
        [
          texts.coverageWeather,
          weather(texts.forecastAge, onBoard.forecast?.fetchedAt, onBoard.forecast?.endMs),
        ],
        ...row(onBoard.forecast?.hasSea === false && [texts.coverageSea, t(texts.notCached)]),
        [
          texts.coverageGrib,
          onBoard.grib?.hasSea === false
            ? t(texts.withoutSea)
            : weather(texts.cached, onBoard.grib?.savedAt, onBoard.grib?.endMs),
        ],
        ...row(
          onBoard.tiles && [
            texts.coverageTiles,
            `${formatCount(onBoard.tiles.held)} / ${formatCount(onBoard.tiles.total)}`,
          ],
        ),
        ...row(
          onBoard.harbours.total > 0 && [
            texts.phaseHarbours,
            `${formatCount(onBoard.harbours.held)} / ${formatCount(onBoard.harbours.total)}`,
          ],
        ),
        ...row(
          !mayFetchMap() && [
            texts.coverageCharts,
            t(percentOf(hiddenShare) > percentOf(share) ? texts.ofTheWayHidden : texts.ofTheWay, {
              percent: percentOf(share),
              hidden: percentOf(hiddenShare),
            }),
          ],
        ),
      ]
    : [];
  const ready = onBoard && isReady(onBoard, mayFetchMap() || share === 1, untilMs, now);
  return (
    <Card name={route.name}>
      <Group justify="space-between" wrap="nowrap">
        <Checkbox label={route.name} checked={isChosen} onChange={onToggle} />
        {onBoard ? (
          <StateMark condition={ready ? 'connected' : 'warning'}>
            {t(ready ? texts.coverageReady : texts.coverageIncomplete)}
          </StateMark>
        ) : (
          <StateMark condition="starting">{t(texts.looking)}</StateMark>
        )}
      </Group>
      {rows.map(([label, value]) => (
        <Group key={t(label)} justify="space-between" gap="sm">
          <span style={{ color: 'var(--soft)' }}>{t(label)}</span>
          <span>{value}</span>
        </Group>
      ))}
    </Card>
  );
}

/** Says which charts there will be where no tile may be fetched ahead. */
function ChartsWithoutTiles({ routes }: { routes: readonly UserRoute[] }) {
  const t = useText();
  const seen = useOfflineStatus((s) => s.cacheStats?.[TILE_CACHE] ?? 0);
  const ways = useChartedWays(routes, 'shown');
  const count = new Set(ways?.flatMap(({ charts }) => [...charts])).size;
  return (
    <Notice
      signal="info"
      title={t(texts.coverageTiles)}
      action={
        <Button size="xs" onClick={() => showTab('config/charts')}>
          {t(texts.catalogue)}
        </Button>
      }
    >
      {t(texts.chartsWithoutTiles)}
      <ul style={{ margin: 0, paddingLeft: 16 }}>
        <li>{t(texts.ownCharts, { count })}</li>
        <li>{t(texts.seenTiles, { tiles: formatCount(seen) })}</li>
        <li>{t(texts.builtInCoast)}</li>
      </ul>
    </Notice>
  );
}

function Storage() {
  const t = useText();
  const stats = useOfflineStatus((s) => s.cacheStats);
  const refreshStats = useOfflineStatus((s) => s.refreshStats);
  const runs = useOfflinePreparation((s) => s.runs);
  const [space, setSpace] = useState<StorageEstimate | null>(null);
  const [gribFiles, setGribFiles] = useState<number | null>(null);
  const [hasAreas, setHasAreas] = useState<boolean | null>(null);
  const hasRules = useIsRegulationDataAvailable();
  const [result, setResult] = useState<'clearSuccess' | 'clearError' | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: counted anew after each preparation and clearing
  useEffect(() => {
    void refreshStats();
    void storageSpace().then(setSpace, () => setSpace(null));
    void listCachedGribs().then(
      (files) => setGribFiles(files.length),
      () => setGribFiles(null),
    );
    void hasStoredAnswer('protectedAreas', PROTECTED_AREAS_QUERY).then(setHasAreas);
  }, [runs, result]);

  async function clear() {
    const sure = await confirmed({
      title: t(texts.clearTitle),
      body: t(texts.clearBody),
      action: t(texts.clearCaches),
      refusal: t(texts.keep),
      destroys: true,
    });
    if (!sure) return;
    setResult(null);
    await clearCaches().then(
      () => setResult('clearSuccess'),
      () => setResult('clearError'),
    );
    useOfflinePreparation.setState((s) => ({ runs: s.runs + 1 }));
  }

  const whether = (isThere: boolean | null) =>
    isThere === null ? null : t(texts[isThere ? 'cached' : 'notCached']);
  const bytes = (value: number | undefined) => (value === undefined ? null : formatBytes(value));
  const [seen, ahead] = [stats?.[TILE_CACHE], stats?.[PRELOAD_CACHE]];
  const tiles = seen !== undefined && ahead !== undefined ? seen + ahead : null;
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
            { label: t(texts.ampZones), value: whether(hasAreas) },
            { label: t(texts.pingRegulations), value: whether(hasRules) },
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
