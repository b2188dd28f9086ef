/*
 * Plans stops for a passage and draws them. The hook keeps the plan and the longest day's run, and
 * computes a new plan whenever the passage or that limit changes. The component shows the result
 * and sends a new limit back through setMaxDailyNm. As the state lives in the hook, its caller can
 * show the count without drawing the list.
 */
import { Slider } from '@mantine/core';
import { Anchor } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { LatLng } from '../../common/sphere';
import { asyncEffect } from '../core/asyncEffect';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Row, RowButton } from '../core/kit/lists';
import { Empty, Waiting } from '../core/kit/phases';
import { showPlace } from '../core/session/useFlyTo';
import { countryName, DESTINATIONS, portName } from '../countries/destinations';
import { wayToHarbour } from '../harbours/nearWay/wayToHarbour';
import styles from './catalogue.module.css';
import { stopovers as texts } from './catalogueTexts';
import type { RouteVariant } from './passages';
import { DEFAULT_MAX_DAILY_NM, type EntryPort, planStopovers, type StopoverPlan } from './planStopovers';

/** Minimum length of a passage for which stopovers are suggested. */
const MIN_PASSAGE_NM = 150;
const PORT_ZOOM = 13;

/**
 * Each port carries its country, because the list of stops names both.
 */
const ENTRY_PORTS: readonly EntryPort[] = DESTINATIONS.flatMap((country) =>
  country.portsOfEntry.map((port) => ({ ...port, country })),
);

interface StopoversState {
  /** Null until the first plan is computed. */
  plan: StopoverPlan | null;
  maxDailyNm: number;
  setMaxDailyNm: (nm: number) => void;
}

/** Suggests stopovers on a passage; null for a short one. */
export function useStopovers({
  distanceNm,
  waypoints,
}: RouteVariant): (StopoversState & { count: number }) | null {
  const [maxDailyNm, setMaxDailyNm] = useState(DEFAULT_MAX_DAILY_NM);
  const [plan, setPlan] = useState<StopoverPlan | null>(null);
  // A passage of exactly 150 miles is not offered stopovers. The effect then returns at once and
  // the hook gives null.
  const isOffered = distanceNm > MIN_PASSAGE_NM;
  useEffect(() => {
    if (!isOffered) return;
    return asyncEffect(async (signal) => {
      // The two places change order here: wayToHarbour takes the harbour first, then the start.
      // Where it finds no way the result is null, which must not be confused with a distance of 0.
      const milesByWater = async (from: LatLng, to: LatLng) =>
        (await wayToHarbour(to, from, signal))?.distanceNm ?? null;
      const stops = await planStopovers(waypoints, ENTRY_PORTS, { maxDailyNm }, milesByWater);
      // An aborted run must not store its plan, or a slow answer for an earlier limit could
      // replace the newer one. Until the new plan comes, the former stays on show.
      if (!signal.aborted) setPlan(stops);
    });
  }, [isOffered, waypoints, maxDailyNm]);
  // The count is 0 both before the first plan and for a plan without stops; only plan tells the
  // two apart.
  return isOffered ? { plan, maxDailyNm, setMaxDailyNm, count: plan?.suggestedStops.length ?? 0 } : null;
}

/** The slider for the longest day's run, and the suggested stops. */
export function Stopovers({ plan, maxDailyNm, setMaxDailyNm }: StopoversState) {
  const t = useText();
  const language = useContentLanguage();
  // Follows the thumb during a drag, while onChangeEnd passes on the final value. Dragging from
  // 100 to 160 thus starts one new plan instead of six.
  const [nm, setNm] = useState(maxDailyNm);
  const label = t(texts.maxDaily, { nm });
  // A plan without stops can mean two things. A total of 180 miles with a limit of 200 needs no
  // stop; with a limit of 120 the text says that none was found.
  return (
    <div className={styles.list}>
      <span className={kit.note}>{label}</span>
      <Slider
        thumbLabel={label}
        label={null}
        min={60}
        max={200}
        step={10}
        value={nm}
        onChange={setNm}
        onChangeEnd={setMaxDailyNm}
      />
      {!plan && <Waiting>{t(texts.looking)}</Waiting>}
      {plan?.suggestedStops.length === 0 && (
        <Empty>{t(plan.totalDistance > maxDailyNm ? texts.none : texts.notNeeded)}</Empty>
      )}
      {plan && plan.suggestedStops.length > 0 && (
        <span className={kit.note}>
          {t(texts.total, {
            nm: formatCount(plan.totalDistance, language),
            longest: formatCount(plan.longestLegNm, language),
          })}
        </span>
      )}
      {plan?.suggestedStops.map(({ port, distanceFromPrev, legDay }, i) => (
        <Row key={`${i} ${port.name}`}>
          <RowButton onClick={() => showPlace(port.lat, port.lng, PORT_ZOOM)}>
            <Anchor size={16} aria-hidden />
            <span className={styles.lines}>
              <span>
                {portName(port.country, port, language)} ({countryName(port.country, language)})
              </span>
              <small>
                {t(texts.stop, { nm: formatCount(distanceFromPrev, language) })}
                {legDay > 0 && ` · ${t(texts.day, { day: legDay })}`}
              </small>
            </span>
          </RowButton>
        </Row>
      ))}
    </div>
  );
}
