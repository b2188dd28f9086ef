import { Button, Group, Stack } from '@mantine/core';
import { useEffect, useState } from 'react';
import { formatCount } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Card } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { Chip } from '../core/kit/signals';
import { service } from '../core/net/services';
import type { UserRoute } from '../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { Preparing, prepareIfSure } from './Preparing';
import { hindranceTo, TILE_SOURCES, type TileSource, tilesOfRoute, tilesOnBoard } from './routeTiles';
import { routeTiles as texts } from './texts';
import { useOfflinePreparation } from './useOfflinePreparation';

/** Takes the tiles along the active route on board, one map at a time, and says where more charts are to be had. */
export function RouteTilesPanel() {
  const t = useText();
  const route = useUserRoutes(activeRoute);
  const held = useTilesOnBoard();
  const hasWay = route !== null && route.waypoints.length > 1;
  return (
    <Section title={t(texts.title)}>
      <Stack gap="sm">
        <div>{t(texts.help)}</div>
        {!hasWay && <Empty>{t(texts.noRoute)}</Empty>}
        {TILE_SOURCES.map((id) => (
          <Source key={id} id={id} route={hasWay ? route : null} held={held} />
        ))}
        <Preparing />
        <h4 style={{ margin: 0 }}>{t(texts.sources)}</h4>
        <Collections />
      </Stack>
    </Section>
  );
}

/** The addresses of all tiles that were fetched ahead; null while they are being listed. */
function useTilesOnBoard(): ReadonlySet<string> | null {
  const runs = useOfflinePreparation((s) => s.runs);
  const [held, setHeld] = useState<ReadonlySet<string> | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each preparation there are more
  useEffect(() => {
    tilesOnBoard().then(setHeld, () => setHeld(new Set()));
  }, [runs]);
  return held;
}

interface SourceProps {
  id: TileSource;
  route: UserRoute | null;
  held: ReadonlySet<string> | null;
}

function Source({ id, route, held }: SourceProps) {
  const t = useText();
  const isBusy = useOfflinePreparation((s) => s.job !== null);
  const hindrance = hindranceTo(id);
  const tiles = route && held && !hindrance ? tilesOfRoute(route.waypoints, id) : [];
  const there = tiles.filter((url) => held?.has(url)).length;
  const isWhole = tiles.length > 0 && there === tiles.length;
  const action = isWhole ? (
    <Chip signal="good">{t(texts.cached)}</Chip>
  ) : (
    !hindrance && (
      <Button
        size="xs"
        disabled={!route || isBusy}
        onClick={() => route && void prepareIfSure([route], id)}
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
          <div style={{ color: 'var(--soft)' }}>
            {hindrance
              ? t(texts[hindrance])
              : tiles.length > 0 &&
                t(texts.held, { held: formatCount(there), total: formatCount(tiles.length) })}
          </div>
        </div>
        {action}
      </Group>
    </Card>
  );
}

const COLLECTIONS = [
  { id: 'chartLocker', name: 'The Chart Locker' },
  { id: 'openCpnCharts', name: 'OpenCPN Charts' },
  { id: 'noaaCharts', name: 'NOAA MBTiles' },
  { id: 'communityCharts', name: null },
] as const;

function Collections() {
  const t = useText();
  return COLLECTIONS.map(({ id, name }) => {
    const { url, name: own } = service(id);
    return (
      url && (
        <div key={id}>
          <a href={url} target="_blank" rel="noreferrer" style={{ color: 'var(--accent)' }}>
            {name ?? (own || new URL(url).host)}
          </a>{' '}
          {t(texts[id])}
        </div>
      )
    );
  });
}
