/*
 * Lets the user compare what the sources say about the current at the chart's centre. The place,
 * the time and the loaded weather go through currentFrom once for each source, in the order of
 * CURRENT_SOURCE_ORDER. The head shows the first hit in the resulting list. The rows below show
 * each source's value or, from currentSourceMissingReason, why it has none.
 */
import { Navigation2 } from 'lucide-react';
import { useMemo } from 'react';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { Chip } from '../../core/kit/signals';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useLoadedWeather } from '../../weather/at/useWeatherAt';
import type { LoadedWeather } from '../../weather/at/weatherAt';
import { currentSources as texts } from '../oceanTexts';
import { useTideTime } from '../tides/useTideHeights';
import {
  CURRENT_SOURCE_ORDER,
  type CurrentEstimate,
  type CurrentSourceId,
  currentFrom,
  currentSourceLabel,
} from './currentSources';
import styles from './currentSources.module.css';

/** Why a source has no current for a place. */
function currentSourceMissingReason(source: CurrentSourceId, { file, areas, points }: LoadedWeather): Text {
  // The caller asks only about a source that gave null. The tidal channels don't depend on loaded
  // weather, so nothing on hand is looked at for them.
  if (source === 'tide-station-shom') return texts.notCovered;
  // A file that is loaded but gave null lacks a current for this place and time.
  if (source === 'user-grib') return file ? texts.fileWithout : texts.noFile;
  // One entry in either collection is enough to count as fetched. Spreading points counts them
  // without needing a length.
  const hasFetched = areas.length > 0 || [...points].length > 0;
  return hasFetched ? texts.outside : texts.nothingFetched;
}

/** The current at the centre of the chart at the time shown: the value in use, and that of each source. */
export function CurrentSourcesPanel() {
  const t = useText();
  const centre = useChartPlace((s) => s.center);
  const timeMs = useTideTime();
  const language = useContentLanguage();
  const onHand = useLoadedWeather();
  // A source without a current stays in the list with null, so that its row can give the reason.
  const estimates = useMemo(
    () =>
      CURRENT_SOURCE_ORDER.map((source) => ({
        source,
        current: currentFrom(source, onHand, centre, timeMs),
      })),
    [onHand, centre, timeMs],
  );
  // The list is ordered best first, so the first hit is the one in use. A current of 0 kts is
  // still an object and counts as a hit.
  const bestEstimate = estimates.find(({ current }) => current)?.current;
  return (
    <>
      <div className={styles.head}>
        <b>{t(texts.sourcePanelTitle)}</b>
        {bestEstimate ? (
          <>
            <Stream current={bestEstimate} />
            <Chip>{currentSourceLabel[bestEstimate.source]}</Chip>
          </>
        ) : (
          <span className={kit.note}>{t(texts.noSource)}</span>
        )}
      </div>
      <div className={kit.note}>
        {formatLatLng(centre.lat, centre.lng, 3)} · {dayAndClockText(timeMs, language)}
      </div>
      {bestEstimate && <div className={kit.note}>{t(texts.activeSource, { name: bestEstimate.label })}</div>}
      <dl className={styles.sources} aria-label={t(texts.allSources)}>
        {estimates.map(({ source, current }) => (
          <div key={source}>
            <dt>{currentSourceLabel[source]}</dt>
            <dd>
              {current ? (
                <Stream current={current} />
              ) : (
                <i>{t(currentSourceMissingReason(source, onHand))}</i>
              )}
            </dd>
          </div>
        ))}
      </dl>
    </>
  );
}

/**
 * The arrow turns by the exact direction. The number is rounded before the modulo, so 359.6 shows
 * as 0° and not 360°.
 */
const Stream = ({ current: { velocity, direction } }: { current: CurrentEstimate }) => (
  <b className={styles.stream}>
    <Navigation2 size={12} aria-hidden style={{ rotate: `${direction}deg` }} />
    {formatNumber(velocity, 2)} kts {Math.round(direction) % 360}°
  </b>
);
