/*
 * Shows the tides at Tarifa and the transit windows derived from them. The state of the tide
 * service drives `useTarifaTide`, which loads a prediction and reduces it to high and low waters;
 * `Windows` turns these into times and refreshes them by the minute. Meanwhile the panel asks for
 * the strait, and the boat if she is in it, to stay in sight for as long as the shared
 * `isKeptInView` flag is set. The overlay clears that flag when the user drags the map.
 */
import { useEffect, useMemo, useState } from 'react';
import { boxContains, type LatLng } from '../../../common/sphere';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { hoursAndMinutes } from '../../core/i18n/durations';
import { type Text, useText } from '../../core/i18n/texts';
import { Empty, Waiting } from '../../core/kit/phases';
import { useNow } from '../../core/kit/useNow';
import legends from '../../core/map/legends/legends.module.css';
import { desktopBridge } from '../../core/net/desktopBridge';
import { pause } from '../../core/net/pause';
import { type Boat, positionNow, useBoat } from '../../core/session/useBoat';
import { useInSight } from '../../core/session/useInSight';
import { strait as texts, tides } from '../oceanTexts';
import { fetchLocalTidePrediction, heightsOf } from '../tides/tideService';
import { type TideTurn, tideTurns } from '../tides/tideTurns';
import { type TideServiceState, useTideService } from '../tides/useTideService';
import {
  GIBRALTAR_HOTSPOTS,
  GIBRALTAR_REF,
  GIBRALTAR_STRAIT_BOUNDS,
  gibraltarTideWindows,
  type TransitWindow,
} from './strait';
import styles from './strait.module.css';
import { useStraitInView } from './useStraitInView';

const MINUTE_MS = 60_000;
const RETRY_MS = 10_000;
/** Places that must stay visible beside the panel. */
const STRAIT: readonly LatLng[] = [
  ...GIBRALTAR_HOTSPOTS,
  { lat: 35.85, lng: -5.3 }, // Ceuta
];
/** The prediction begins this long before now, to include the beginning of the present tide. */
const BEFORE_MS = 14 * HOUR_MS;
/** The prediction ends this long after now, to include two whole tides. */
const AFTER_MS = 30 * HOUR_MS;

/** High and low waters at Tarifa, refreshed every hour; null without a tide service. */
function useTarifaTide(service: TideServiceState): readonly TideTurn[] | 'waiting' | null {
  // Hourly steps keep the effect below from running at each render; a new hour starts a new
  // request for the 44 hours around it.
  const hour = useNow(HOUR_MS);
  const [turns, setTurns] = useState<readonly TideTurn[] | 'waiting' | null>('waiting');
  useEffect(() => {
    // Leaves the turns as they are until the service has settled, so a restart does not wipe a
    // tide that is already on display.
    if (service === 'undecided' || service === 'starting') return;
    // Going offline keeps turns loaded earlier. Only a panel that is still waiting changes to
    // null, which ends its waiting message.
    if (service === 'offline') return setTurns((before) => (before === 'waiting' ? null : before));
    const { lat, lng } = GIBRALTAR_REF;
    return asyncEffect(async (signal) => {
      for (;;) {
        const tide = await fetchLocalTidePrediction(lat, lng, hour - BEFORE_MS, hour + AFTER_MS);
        // The service state or the hour may have changed during the request. Without this check a
        // late response could overwrite the turns of a newer run.
        if (signal.aborted) return;
        if (tide) return setTurns(tideTurns(heightsOf(tide)));
        // An empty result is tried again after ten seconds, and until then the previous turns stay
        // in place.
        await pause(RETRY_MS, signal);
      }
    });
  }, [service, hour]);
  return turns;
}

/**
 * Cuts off the first eleven characters, the date and its separator, and leaves the time of day.
 */
const utcClock = (ms: number) => utcText(ms).slice(11);

/** The boat's position while she is in the strait; else null. */
function boatInStrait(state: Boat): LatLng | null {
  const boat = positionNow(state, Date.now());
  return boat && boxContains(GIBRALTAR_STRAIT_BOUNDS, boat.lat, boat.lng) ? boat : null;
}

/** Panel: the next high and low waters at Tarifa, and the best times to pass the Strait of Gibraltar. */
export function GibraltarPanel() {
  const t = useText();
  const service = useTideService();
  const turns = useTarifaTide(service);
  const boat = useBoat(boatInStrait);
  const isKeptInView = useStraitInView((s) => s.isKeptInView);
  // The hook has to run at each render, so releasing the view is expressed by an empty list, not
  // by skipping the call. `boat` may be null in the list.
  useInSight(isKeptInView ? [...STRAIT, boat] : []);
  // Turns already loaded take precedence over the starting message. The string 'waiting' is truthy
  // as well, hence the second comparison.
  const isStarting = service === 'starting' && !(turns && turns !== 'waiting');
  return (
    <>
      <div className={legends.source}>Tarifa · 36.013° N / 5.605° W · {t(texts.zone)}</div>
      {isStarting ? (
        <Waiting>{t(tides.starting)}</Waiting>
      ) : turns === 'waiting' ? (
        <Waiting>{t(texts.waiting)}</Waiting>
      ) : turns && turns.length > 1 ? (
        <Windows turns={turns} />
      ) : (
        <Empty>{t(desktopBridge() ? texts.tideUnavailable : texts.desktopOnly)}</Empty>
      )}
    </>
  );
}

function Windows({ turns }: { turns: readonly TideTurn[] }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const windows = useMemo(() => gibraltarTideWindows(turns, now), [turns, now]);
  const { nextHW, nextLW, transitEastbound, transitWestbound } = windows;
  // Whole minutes, rounded down: 119 seconds ahead counts as 1 minute. A time equal to `now`
  // counts as ahead.
  const relativeTime = (ms: number) =>
    t(ms >= now ? texts.ahead : texts.ago, { gap: hoursAndMinutes(Math.floor(Math.abs(ms - now) / 60_000)) });
  const waterLine = (label: Text, ms: number | null) =>
    ms !== null && (
      <div className={styles.water}>
        <span>{t(label)}</span>
        <b>{utcClock(ms)}</b>
        <small>{relativeTime(ms)}</small>
      </div>
    );
  // A window counts as open from its first millisecond and then shows the open label in place of
  // the time left. `data-open` becomes undefined, not false, for a window still to come, because
  // React would write out "false" and a style for `[data-open]` would match it.
  const transitLine = (label: Text, arrow: string, window: TransitWindow | null, where?: Text) =>
    window && (
      <div className={styles.transit} data-open={window.startMs <= now || undefined}>
        <span>
          {arrow} {t(label)}
        </span>
        <b>
          {utcClock(window.startMs)} → {utcClock(window.endMs)}
        </b>
        <small>{window.startMs <= now ? t(texts.open) : relativeTime(window.startMs)}</small>
        {where && <span>{t(where)}</span>}
      </div>
    );
  return (
    <>
      <div className={styles.windows}>
        {waterLine(texts.highWater, nextHW)}
        {waterLine(texts.lowWater, nextLW)}
        {transitLine(texts.transitE, '▶', transitEastbound)}
        {transitLine(texts.transitW, '◀', transitWestbound, texts.spanishShore)}
      </div>
      <p className={legends.source}>{t(texts.note)}</p>
    </>
  );
}
