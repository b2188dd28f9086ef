import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { leewayAngleDeg } from '../../course/reckoning/deadReckoning';
import styles from './emergency.module.css';
import { emergency as texts } from './emergencyTexts';
import { FigureToggle } from './FigureToggle';
import { NumberInputRow, ResultRow } from './rows';
import { currentSetAngleDeg, geographicRangeNm, horizonDistanceNm, offTrackDistanceNm } from './sunData';

/** Applies a formula to the typed numbers; null while a field is empty. */
const resultOf = (inputs: readonly (number | null)[], formula: (...inputs: number[]) => number) => {
  const knownInputs = inputs.filter((input) => input !== null);
  return knownInputs.length === inputs.length ? formula(...knownInputs) : null;
};

/**
 * Section "Visible range" in the panel for navigation without instruments: distance of the horizon, and from how far an object
 * can be seen.
 */
export function RangeSection() {
  const t = useText();
  const [eye, setEye] = useState<number | null>(2.5);
  const [object, setObject] = useState<number | null>(30);
  return (
    <>
      <FigureToggle section="range" />
      <NumberInputRow
        label={t(texts.eyeHeight)}
        value={eye}
        unit="m"
        min={0.5}
        max={30}
        step={0.5}
        onChange={setEye}
      />
      <NumberInputRow
        label={t(texts.objectHeight)}
        value={object}
        unit="m"
        min={0}
        max={500}
        step={1}
        onChange={setObject}
      />
      <ResultRow label={t(texts.horizonDist)} value={resultOf([eye], horizonDistanceNm)} unit=" NM" />
      <ResultRow label={t(texts.geoRange)} value={resultOf([eye, object], geographicRangeNm)} unit=" NM" />
      <p className={styles.soft}>{t(texts.visibleRangeFormula)}</p>
    </>
  );
}

/** The section on errors of dead reckoning: a wrong course, leeway, and a current on the beam. */
export function DeadReckoningSection() {
  const t = useText();
  const [error, setError] = useState<number | null>(6);
  const [distance, setDistance] = useState<number | null>(100);
  const [wind, setWind] = useState<number | null>(15);
  const [speed, setSpeed] = useState<number | null>(6);
  const [current, setCurrent] = useState<number | null>(1);
  return (
    <>
      <FigureToggle section="dr" />
      <NumberInputRow
        label={t(texts.courseErrorInput)}
        value={error}
        unit="°"
        min={0}
        max={45}
        step={1}
        onChange={setError}
      />
      <NumberInputRow
        label={t(texts.distanceTraveled)}
        value={distance}
        unit="NM"
        min={1}
        max={5000}
        step={10}
        onChange={setDistance}
      />
      <ResultRow
        label={t(texts.offTrack)}
        value={resultOf([distance, error], offTrackDistanceNm)}
        unit=" NM"
      />
      <h3 className={styles.subheading}>{t(texts.leeway)}</h3>
      <NumberInputRow
        label={t(texts.windSpeedInput)}
        value={wind}
        unit="kts"
        min={0}
        max={60}
        step={1}
        onChange={setWind}
      />
      <NumberInputRow
        label={t(texts.boatSpeedInput)}
        value={speed}
        unit="kts"
        min={0.5}
        max={20}
        step={0.5}
        onChange={setSpeed}
      />
      <ResultRow label={t(texts.estimatedLeeway)} value={resultOf([wind, speed], leewayAngleDeg)} unit="°" />
      <p className={styles.soft}>{t(texts.leewayCloseHauled)}</p>
      <h3 className={styles.subheading}>{t(texts.currentSet)}</h3>
      <NumberInputRow
        label={t(texts.beamCurrent)}
        value={current}
        unit="kts"
        min={0}
        max={5}
        onChange={setCurrent}
      />
      <ResultRow label={t(texts.setAngle)} value={resultOf([current, speed], currentSetAngleDeg)} unit="°" />
      <p className={styles.soft}>{t(texts.currentRule)}</p>
    </>
  );
}
