/*
 * Shows one route as a card: a checkbox, a mark that says whether its stored data suffice for a
 * passage, and rows with the figures behind that verdict. The waypoints go through the lookup into
 * state; the result is then judged as a whole and also split up into the rows. Charts of the
 * sailor can stand in for a base map in the verdict, but only when they cover the whole way. The
 * mark and the weather rows share one `now` and one `untilMs`, so they can't disagree about time.
 */
import { Checkbox, Group } from '@mantine/core';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { asyncEffect } from '../core/asyncEffect';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { type Text, useText } from '../core/i18n/texts';
import { dayAndClockText, formatUpdatedAgo } from '../core/i18n/times';
import kit from '../core/kit/kit.module.css';
import { Card } from '../core/kit/lists';
import { StateMark } from '../core/kit/signals';
import { useNow } from '../core/kit/useNow';
import { routeName, type UserRoute } from '../planning/routes/userRoute';
import { isOldWeather } from '../weather/at/weatherAge';
import { forecastNeededUntil, isReady, lookUpOnBoard, type OnBoard } from './onBoard';
import { mayFetchMap } from './routeTiles';
import { offline as texts } from './texts';
import { useChartedWays } from './useChartedWays';
import { useOfflinePreparation } from './useOfflinePreparation';

/** The data on board for a route: forecasts, map tiles and harbours. Null while they are being looked up. */
function useOnBoard({ waypoints }: UserRoute): OnBoard | null {
  // The number itself isn't read. It only has to change for the effect to run again, which
  // clearing the caches brings about too.
  const revision = useOfflinePreparation((s) => s.revision);
  const [onBoard, setOnBoard] = useState<OnBoard | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: looked up again after each preparation
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const result = await lookUpOnBoard(waypoints, signal);
        // An aborted lookup can still resolve, as its last steps no longer test the signal.
        // Without this check, its result could replace that of a later run.
        if (!signal.aborted) setOnBoard(result);
      }),
    [waypoints, revision],
  );
  // During a repeated lookup the previous result stays, so null occurs only before the first one
  // has arrived.
  return onBoard;
}

/**
 * Rounds down, so that 100 appears only for a way without gaps: a share of 0.996 gives 99.
 */
const percentOf = (share: number) => Math.floor(100 * share);

interface RouteOnBoardProps {
  route: UserRoute;
  isChosen: boolean;
  onToggle(): void;
}

/** A route with a checkbox, and the data on board for a passage along it without a network. */
export function RouteOnBoard({ route, isChosen, onToggle }: RouteOnBoardProps) {
  const t = useText();
  const now = useNow(60_000);
  const onBoard = useOnBoard(route);
  // Keeps the same array while the route is the same. A literal in the call would be a new
  // argument on each render.
  const routes = useMemo(() => [route], [route]);
  // Counts as 0 until the share is known, so charts can't make a route ready too early.
  const chartShare = useChartedWays(routes, 'shown')?.[0]?.share ?? 0;
  // A way of 120 NM at 5 knots needs 24 hours of forecast. One of 1000 NM would need 200 hours,
  // but is capped at 144.
  const untilMs = forecastNeededUntil(route.waypoints, now);
  const ready = onBoard && isReady(onBoard, mayFetchMap() || chartShare === 1, untilMs, now);
  return (
    <Card name={routeName(route)}>
      <Group justify="space-between" wrap="nowrap">
        <Checkbox label={routeName(route)} checked={isChosen} onChange={onToggle} />
        {onBoard ? (
          <StateMark condition={ready ? 'connected' : 'warning'}>
            {t(ready ? texts.coverageReady : texts.coverageIncomplete)}
          </StateMark>
        ) : (
          <StateMark condition="starting">{t(texts.looking)}</StateMark>
        )}
      </Group>
      {onBoard && <WeatherRows onBoard={onBoard} untilMs={untilMs} now={now} />}
      {onBoard?.tiles && (
        <Row label={texts.coverageTiles}>
          {formatCount(onBoard.tiles.cached)} / {formatCount(onBoard.tiles.total)}
        </Row>
      )}
      {onBoard && onBoard.harbours.total > 0 && (
        <Row label={texts.phaseHarbours}>
          {formatCount(onBoard.harbours.cached)} / {formatCount(onBoard.harbours.total)}
        </Row>
      )}
      {onBoard && !mayFetchMap() && <OwnChartsRow routes={routes} share={chartShare} />}
    </Card>
  );
}

function Row({ label, children }: { label: Text; children: ReactNode }) {
  const t = useText();
  return (
    <Group justify="space-between" gap="sm">
      <span className={kit.soft}>{t(label)}</span>
      <span>{children}</span>
    </Group>
  );
}

interface WeatherRowsProps {
  onBoard: OnBoard;
  /** The time up to which a forecast is needed. */
  untilMs: number;
  now: number;
}

/** The public forecast and the GRIB file: age and end, or what is wrong with them. */
function WeatherRows({ onBoard: { forecast, grib }, untilMs, now }: WeatherRowsProps) {
  const t = useText();
  const language = useContentLanguage();
  // The first matching state wins. The default of 0 for `endMs` is never displayed, as the end is
  // missing only together with `fetchedAt`.
  const stateOf = (good: Text, fetchedAt: number | undefined, endMs = 0) => {
    if (fetchedAt === undefined) return t(texts.notCached);
    const values = { age: formatUpdatedAgo(fetchedAt, now), end: dayAndClockText(endMs, language) };
    // Tested before the age, because a forecast that has ended is of no use however recently it
    // was fetched.
    if (endMs <= now) return t(texts.forecastOver, values);
    if (isOldWeather(fetchedAt, now)) return t(texts.forecastOld, values);
    // If the passage takes 24 hours, a forecast that ends in 20 is short, and one that ends in 25
    // is good.
    return t(endMs < untilMs ? texts.forecastShort : good, values);
  };
  return (
    <>
      <Row label={texts.coverageWeather}>
        {stateOf(texts.forecastAge, forecast?.fetchedAt, forecast?.endMs)}
      </Row>
      {forecast?.hasSea === false && <Row label={texts.coverageSea}>{t(texts.notCached)}</Row>}
      <Row label={texts.coverageGrib}>
        {grib?.hasSea === false ? t(texts.withoutSea) : stateOf(texts.cached, grib?.savedAt, grib?.endMs)}
      </Row>
    </>
  );
}

/** Share of the way that the sailor's own charts cover, with a remark when hidden ones would cover more. */
function OwnChartsRow({ routes, share }: { routes: readonly UserRoute[]; share: number }) {
  const t = useText();
  const shareOfAll = useChartedWays(routes, 'all')?.[0]?.share ?? 0;
  const percent = percentOf(share);
  // The rounded figures are compared, so shares of 0.612 and 0.618 both count as 61 and bring no
  // remark.
  const hidden = percentOf(shareOfAll);
  return (
    <Row label={texts.coverageCharts}>
      {t(hidden > percent ? texts.ofTheWayHidden : texts.ofTheWay, { percent, hidden })}
    </Row>
  );
}
