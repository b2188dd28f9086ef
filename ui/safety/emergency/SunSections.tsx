/*
 * Shows what the sun tells a navigator at the assumed place and time, and uses its true bearing to
 * check a compass. Both sections take place and time from useSightPlace and leave the astronomy to
 * sunData; what happens here is choosing, rounding and wording. They share BearingError, which
 * reads the same place by itself and judges whether the sun's bearing can be used at all. The
 * compass section also needs the magnetic variation, which comes from the field model until the
 * sailor types one.
 */
import { Button } from '@mantine/core';
import { useMemo, useState } from 'react';
import { localZone } from '../../core/i18n/clock';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { computeMagneticField, isMagneticModelOutdated } from '../../geo/magneticField';
import { polarDay } from '../../geo/time/polarDay';
import { isSunUp } from '../../geo/time/sun';
import styles from './emergency.module.css';
import { emergency as texts } from './emergencyTexts';
import { FigureToggle } from './FigureToggle';
import { NumberInputRow, ResultRow } from './rows';
import { useSightPlace } from './sightPlace';
import { bearingErrorDeg, compassCheck, computeSunData } from './sunData';

/** The section "Sun compass": where the sun stands now, when it is highest, and where it rises and sets today. */
export function SunSection() {
  const t = useText();
  const { place, nowMs } = useSightPlace();
  const sun = computeSunData(place.lat, place.lng, nowMs);
  // Set on days without a sunrise or sunset, and then also the key of the text that says so.
  const allDay = polarDay(sun);
  // On such a day the same text takes the place of both times, and the zone is left out because
  // there is no time for it to belong to.
  const localTime = (time: string) => (allDay ? t(allDay) : `${time} ${localZone(nowMs)}`);
  // The sign of the amplitude moves into the unit: −12.3 is shown as 12.3 with "° S". A null
  // amplitude stays null, so that Math.abs doesn't turn it into 0.
  return (
    <>
      <FigureToggle section="sun" />
      <div className={styles.rows}>
        <ResultRow label={t(texts.sunAzimuth)} value={sun.sunAzimuth} unit="°" />
        <ResultRow label={t(texts.sunAltitude)} value={sun.sunAltitude} unit="°" />
        <ResultRow label={t(texts.declination)} value={sun.solarDeclination} unit="°" decimals={2} />
        <ResultRow label={t(texts.eot)} value={sun.equationOfTime} unit=" min" />
      </div>
      {isSunUp(place.lat, place.lng, nowMs) && <BearingError />}
      <div className={styles.rows}>
        <ResultRow label={t(texts.lanUTC)} value={sun.lanUTC} />
        <ResultRow label={t(texts.lanLocal)} value={sun.lanLocal} />
      </div>
      <div className={styles.rows}>
        <ResultRow label={t(texts.sunriseBearing)} value={sun.sunriseAzimuth} unit="°" />
        <ResultRow label={t(texts.sunsetBearing)} value={sun.sunsetAzimuth} unit="°" />
        <ResultRow
          label={t(texts.amplitude)}
          value={sun.amplitude && Math.abs(sun.amplitude)}
          unit={`° ${(sun.amplitude ?? 0) >= 0 ? 'N' : 'S'}`}
        />
      </div>
      <div className={styles.rows}>
        <ResultRow label={t(texts.sunrise)} value={localTime(sun.sunrise)} />
        <ResultRow label={t(texts.sunset)} value={localTime(sun.sunset)} />
        <ResultRow label={t(texts.dayLength)} value={sun.dayLengthHours} unit=" h" />
        <ResultRow label={t(texts.horizon)} value={sun.horizonDistanceNm} unit=" NM" />
      </div>
    </>
  );
}

/** An error of this size makes the sun's bearing useless. It occurs when the sun is near the zenith. */
const UNUSABLE_DEG = 5;

/** Says how far the sun's bearing may be off because the boat's position isn't exactly known. */
function BearingError() {
  const t = useText();
  const { place, nowMs } = useSightPlace();
  const degrees = bearingErrorDeg(place.lat, place.lng, nowMs);
  // One decimal below 10°, none from there on: 4.26 becomes 4.3, and 12.6 becomes 13.
  const errorText = t(texts.bearingDoubt, { degrees: formatNumber(degrees, degrees < 10 ? 1 : 0) });
  // A small error is worth a line only if the position is the sailor's guess; with the boat's own
  // position nothing is shown. From UNUSABLE_DEG on, the warning appears in both cases, since near
  // the zenith even a small shift in position swings the bearing widely.
  if (degrees < UNUSABLE_DEG) return place.isBoat ? null : <p className={styles.soft}>{errorText}</p>;
  return (
    <Notice signal="warn">
      {errorText} {t(texts.sunTooHigh)}
    </Notice>
  );
}

/**
 * To one decimal, as the values are displayed: 2.34 becomes 23.4, then 23, then 2.3.
 */
const rounded = (degrees: number) => Math.round(degrees * 10) / 10;

/** The section "Compass check": error and deviation of the compass, from a bearing of the sun. */
export function CompassSection() {
  const t = useText();
  const { place, nowMs } = useSightPlace();
  const [bearing, setBearing] = useState<number | null>(null);
  /** 'model' until the sailor types a variation; null for an empty field. */
  const [typedVariation, setVariation] = useState<number | null | 'model'>('model');
  // The variation changes far too slowly to matter within an hour. With the time cut to whole
  // hours, the memo below holds while nowMs moves on: 10:05 and 10:59 both use the field of 10:00.
  const hour = Math.floor(nowMs / 3_600_000);
  const field = useMemo(
    () => computeMagneticField(place.lat, place.lng, hour * 3_600_000),
    [place.lat, place.lng, hour],
  );
  // Rounded before use, so that the calculation works with the same number that the field and the
  // model line show.
  const modelVariation = rounded(field.declination);
  // Compared with 'model' rather than tested for null: a sailor who empties the field to type a
  // new value would otherwise see the model's number jump back in. While 'model' holds, the
  // variation follows the position.
  const variation = typedVariation === 'model' ? modelVariation : typedVariation;
  // Called even before a bearing is typed, because the sun's true bearing is shown without one.
  // The zeros are mere fillers: errorText returns null without a bearing, and the deviation row is
  // blanked without a variation. No result means that there is no sun to take a bearing of.
  const check = compassCheck(place.lat, place.lng, nowMs, bearing ?? 0, variation ?? 0);
  /** "2.0° W (reads 2.0° too high)": the error of a compass that reads too high is called westerly. */
  const errorText = (degrees: number | undefined) => {
    if (degrees === undefined || bearing === null) return null;
    const size = formatNumber(Math.abs(degrees), 1);
    // Tested after rounding: 0.04 would otherwise read as "0.0° too high". A value of −2 goes on
    // to the "too low" text with the size 2.0.
    if (rounded(degrees) === 0) return t(texts.noError);
    return t(degrees > 0 ? texts.tooHigh : texts.tooLow, { size });
  };
  return (
    <>
      <FigureToggle section="compass" />
      <NumberInputRow
        label={t(texts.compassBearing)}
        value={bearing}
        unit="°"
        min={0}
        max={360}
        step={1}
        onChange={setBearing}
      />
      <NumberInputRow
        label={t(texts.variation)}
        value={variation}
        unit="°"
        min={-30}
        max={30}
        step={0.5}
        onChange={setVariation}
      />
      <div className={styles.line}>
        <span className={styles.soft}>
          {t(texts.wmmVariation)}: {modelVariation >= 0 ? '+' : '−'}
          {formatNumber(Math.abs(modelVariation), 1)}° {formatLetters(modelVariation >= 0 ? 'E' : 'W')} (
          {t(texts.wmmDip)} {field.inclination.toFixed(0)}°)
        </span>
        <Button size="xs" disabled={typedVariation === 'model'} onClick={() => setVariation('model')}>
          {t(texts.wmmApply)}
        </Button>
      </div>
      {isMagneticModelOutdated(nowMs) && <Notice signal="warn">{t(texts.wmmOutdated)}</Notice>}
      {check && <BearingError />}
      {check ? (
        <div className={styles.rows}>
          <ResultRow label={t(texts.sunTrueBearing)} value={check.sunTrueBearing} unit="°" />
          <ResultRow label={t(texts.compassError)} value={errorText(check.compassError)} />
          <ResultRow
            label={t(texts.deviation)}
            value={variation === null ? null : errorText(check.deviation)}
          />
        </div>
      ) : (
        <Notice signal="info">{t(texts.sunIsDown)}</Notice>
      )}
    </>
  );
}
