import { useEffect, useMemo, useState } from 'react';
import { boxContains, type LatLng } from '../../../common/sphere';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { hoursAndMinutes } from '../../core/i18n/durations';
import { type Text, useText } from '../../core/i18n/texts';
import { Empty, Waiting } from '../../core/kit/phases';
import { useNow } from '../../core/kit/useNow';
import legends from '../../core/map/legends/legends.module.css';
import { desktopBridge } from '../../core/net/desktopBridge';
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
const ASK_AGAIN_MS = 10_000;
/** What the panel speaks of. */
const STRAIT: readonly LatLng[] = [
  ...GIBRALTAR_HOTSPOTS,
  { lat: 35.85, lng: -5.3 }, // Ceuta
];
/** Back to the tide that is under way, and on for more than a whole one. */
const [BEFORE_MS, AFTER_MS] = [14 * HOUR_MS, 30 * HOUR_MS];

/** High and low water at Tarifa, asked for anew every hour; null when nobody tells them. */
function useTarifaTide(service: TideServiceState): readonly TideTurn[] | 'waiting' | null {
  const hour = useNow(HOUR_MS);
  const [turns, setTurns] = useState<readonly TideTurn[] | 'waiting' | null>('waiting');
  useEffect(() => {
    if (service === 'undecided' || service === 'starting') return;
    if (service === 'offline') return setTurns((known) => (known === 'waiting' ? null : known));
    let isGone = false;
    let timer = 0;
    const { lat, lng } = GIBRALTAR_REF;
    const askForIt = async () => {
      const tide = await fetchLocalTidePrediction(lat, lng, hour - BEFORE_MS, hour + AFTER_MS);
      if (isGone) return;
      if (!tide) {
        timer = window.setTimeout(askForIt, ASK_AGAIN_MS);
        return;
      }
      setTurns(tideTurns(heightsOf(tide)));
    };
    void askForIt();
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [service, hour]);
  return turns;
}

const clock = (ms: number) => utcText(ms).slice(11);

/** The boat, while she is there. */
function boatInStrait(state: Boat): LatLng | null {
  const boat = positionNow(state, Date.now());
  return boat && boxContains(GIBRALTAR_STRAIT_BOUNDS, boat.lat, boat.lng) ? boat : null;
}

/** When to pass the Strait of Gibraltar. */
export function GibraltarPanel() {
  const t = useText();
  const service = useTideService();
  const turns = useTarifaTide(service);
  const boat = useBoat(boatInStrait);
  const isSought = useStraitInView((s) => s.isSought);
  useInSight(isSought ? [...STRAIT, boat] : []);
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
  const gap = (ms: number) =>
    t(ms >= now ? texts.ahead : texts.ago, { gap: hoursAndMinutes(Math.floor(Math.abs(ms - now) / 60_000)) });
  const water = (label: Text, ms: number | null) =>
    ms !== null && (
      <div className={styles.water}>
        <span>{t(label)}</span>
        <b>{clock(ms)}</b>
        <small>{gap(ms)}</small>
      </div>
    );
  const transit = (label: Text, arrow: string, window: TransitWindow | null) =>
    window && (
      <div className={styles.transit} data-open={window.startMs <= now || undefined}>
        <span>
          {arrow} {t(label)}
        </span>
        <b>
          {clock(window.startMs)} → {clock(window.endMs)}
        </b>
        <small>{window.startMs <= now ? t(texts.open) : gap(window.startMs)}</small>
      </div>
    );
  return (
    <>
      <div className={styles.windows}>
        {water(texts.highWater, nextHW)}
        {water(texts.lowWater, nextLW)}
        {transit(texts.transitE, '▶', transitEastbound)}
        {transit(texts.transitW, '◀', transitWestbound)}
      </div>
      <p className={legends.source}>{t(texts.note)}</p>
    </>
  );
}
