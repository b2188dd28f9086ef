/*
 * Lists the high and low waters of about the next 48 hours in a place's card. The turns are worked
 * out from the prediction's own times, and only the finished turns are moved to the card's clock.
 * While there is no prediction, the card shows nothing, a failure or a waiting state, depending on
 * the desktop program and the tide service.
 */
import { HOUR_MS } from '../../../common/utcTime';
import type { CardPlace } from '../../core/feature';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Waiting } from '../../core/kit/phases';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useCardClock } from '../../weather/place/useCardClock';
import { tides } from '../oceanTexts';
import { stationText } from './stationText';
import { TidesOffline } from './TidesOffline';
import { tideRange } from './tideRange';
import { turnLines } from './turnLines';
import { useTidePrediction } from './useTidePrediction';
import { useTideService } from './useTideService';

const AHEAD_MS = 48 * HOUR_MS;

/** In the card of a harbour or town: the coming high and low waters. Without the desktop program there may be none. */
export function TideInCard({ place }: { place: CardPlace }) {
  const t = useText();
  const language = useContentLanguage();
  const { now, offsetMs, zone } = useCardClock();
  // Rounded down to the hour, 13:42 to 13:00, so the requested span stays the same while the clock
  // runs and changes once an hour.
  const fromMs = Math.floor(now / HOUR_MS) * HOUR_MS;
  const { tide, retry } = useTidePrediction(place, fromMs, fromMs + AHEAD_MS);
  const service = useTideService();
  if (!tide || tide === 'waiting') {
    if (!desktopBridge()) return null;
    if (service === 'offline') return <TidesOffline onRetry={retry} />;
    return <Waiting lines={2}>{t(tides.waiting)}</Waiting>;
  }
  // The shift must come after `tideRange`, which compares the gauges by their unshifted times.
  const turns = tideRange(tide).turns.map((turn) => ({ ...turn, timeMs: turn.timeMs + offsetMs }));
  const lines = turnLines(turns, t, language);
  // The prediction's own remark goes first; the general one is for a list without turns.
  const remark = tide.remark ?? (lines.length === 0 ? tides.noneHere : null);
  return (
    <Section title={t(tides.title)} note={zone}>
      {lines.map((line) => (
        <div key={line}>{line}</div>
      ))}
      {remark && <p className={kit.note}>{t(remark)}</p>}
      {tide.is_out_of_range && <p className={kit.note}>{t(tides.useTable)}</p>}
      {tide.station && (
        <p className={kit.note}>
          {stationText(tide, t)}. {t(tides.heightsAbove, { datum: tide.station.datum })}
        </p>
      )}
    </Section>
  );
}
