/*
 * Lists the tile sources with the number of tiles stored for the active route, and offers a
 * download where the source permits it. The panel reads the list of stored addresses once and
 * hands it to each source, which compares it with the addresses that the route needs. A download
 * goes through confirmAndPrepare, and its job in useOfflinePreparation blocks the buttons of all
 * sources meanwhile. When the revision there changes, the list is read again and the counts
 * follow.
 */
import { Button, Group, Stack } from '@mantine/core';
import { useEffect, useState } from 'react';
import { formatCount } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Card } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { Chip } from '../core/kit/signals';
import { service } from '../core/net/services';
import type { UserRoute } from '../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { confirmAndPrepare, Preparing } from './Preparing';
import { noPreloadReason, TILE_SOURCES, type TileSource, tilesOfRoute, tilesOnBoard } from './routeTiles';
import { routeTiles as texts } from './texts';
import { useOfflinePreparation } from './useOfflinePreparation';

/** Settings page: downloads the tiles along the active route, one map at a time, and links to sites with charts. */
export function RouteTilesPanel() {
  const t = useText();
  const route = useUserRoutes(activeRoute);
  const cachedTiles = useTilesOnBoard();
  // A single waypoint makes no way. The sources then get null for the route: they show no counts
  // and their buttons are disabled.
  const hasWay = route !== null && route.waypoints.length > 1;
  return (
    <Section title={t(texts.title)}>
      <Stack gap="sm">
        <div>{t(texts.help)}</div>
        {!hasWay && <Empty>{t(texts.noRoute)}</Empty>}
        {TILE_SOURCES.map((id) => (
          <Source key={id} id={id} route={hasWay ? route : null} cachedTiles={cachedTiles} />
        ))}
        <Preparing />
        <h4 style={{ margin: 0 }}>{t(texts.sources)}</h4>
        <Collections />
      </Stack>
    </Section>
  );
}

/** The addresses of all preloaded tiles; null while they are being listed. */
function useTilesOnBoard(): ReadonlySet<string> | null {
  const revision = useOfflinePreparation((s) => s.revision);
  const [cachedTiles, setCachedTiles] = useState<ReadonlySet<string> | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: listed again after each preparation
  useEffect(() => {
    // If the list can't be read, an empty set counts each tile as not stored. Null would mean that
    // the list is still awaited, and the counts would stay hidden.
    tilesOnBoard().then(setCachedTiles, () => setCachedTiles(new Set()));
  }, [revision]);
  return cachedTiles;
}

interface SourceProps {
  id: TileSource;
  route: UserRoute | null;
  cachedTiles: ReadonlySet<string> | null;
}

function Source({ id, route, cachedTiles }: SourceProps) {
  const t = useText();
  // True for a job of any source or route, not just for this one.
  const isBusy = useOfflinePreparation((s) => s.job !== null);
  const blockReason = noPreloadReason(id);
  // Stays empty while the list is being read, without a route, and for a blocked source. No count
  // is shown then.
  const tiles = route && cachedTiles && !blockReason ? tilesOfRoute(route.waypoints, id) : [];
  const cachedCount = tiles.filter((url) => cachedTiles?.has(url)).length;
  // The test for more than 0 matters: without a route, 0 of 0 tiles would otherwise count as
  // complete.
  const isComplete = tiles.length > 0 && cachedCount === tiles.length;
  // A complete source gets the chip, and an incomplete one the button. A blocked one gets neither,
  // as `false` renders nothing; the reason appears below its name instead.
  const action = isComplete ? (
    <Chip signal="good">{t(texts.cached)}</Chip>
  ) : (
    !blockReason && (
      <Button
        size="xs"
        disabled={!route || isBusy}
        onClick={() => route && confirmAndPrepare([route], id)}
        flex="none"
      >
        {t(texts.download)}
      </Button>
    )
  );
  return (
    <Card name={t(texts[id])}>
      <Group justify="space-between" wrap="nowrap">
        <div>
          {t(texts[id])}
          <div className={kit.soft}>
            {blockReason
              ? t(texts[blockReason])
              : tiles.length > 0 &&
                t(texts.held, { held: formatCount(cachedCount), total: formatCount(tiles.length) })}
          </div>
        </div>
        {action}
      </Group>
    </Card>
  );
}

/**
 * Each `id` is the key of a service and also of the text behind the link. A null `name` leaves the
 * naming to the service entry.
 */
const COLLECTIONS = [
  { id: 'chartLocker', name: 'The Chart Locker' },
  { id: 'openCpnCharts', name: 'OpenCPN Charts' },
  { id: 'noaaCharts', name: 'NOAA MBTiles' },
  { id: 'communityCharts', name: null },
] as const;

/** Links to sites that offer charts as MBTiles. */
function Collections() {
  const t = useText();
  return COLLECTIONS.map(({ id, name }) => {
    // An entry without an address is left out. The `||` below also passes over an empty service
    // name, so the link falls back to the host of its address.
    const { url, name: serviceName } = service(id);
    return (
      url && (
        <div key={id}>
          <a href={url} target="_blank" rel="noreferrer" style={{ color: 'var(--accent)' }}>
            {name ?? (serviceName || new URL(url).host)}
          </a>{' '}
          {t(texts[id])}
        </div>
      )
    );
  });
}
