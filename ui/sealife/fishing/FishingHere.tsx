/*
 * Shows the popup content for fishing scores, at a clicked position or in a cell of a scanned
 * zone. For a click, `FishingHere` waits for the land data, gathers the conditions and hands them
 * to `FishingScores`; for a cell, `FishingInZone` gets them ready-made. The scores are worked out
 * at render with the filter from the store, so another choice of species needs no new requests. A
 * null in the environment means unknown, and it is left out of the facts rather than shown as
 * zero.
 */
import { type CSSProperties, useEffect, useLayoutEffect, useState } from 'react';
import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { makeRoom } from '../../core/kit/chartRoom';
import kit from '../../core/kit/kit.module.css';
import { Notice } from '../../core/kit/signals';
import { useLandReady } from '../../geo/land/useLandReady';
import { chlorophyllText } from '../../ocean/fromSpace/scales';
import styles from '../sealife.module.css';
import { gatherEnvironments } from './fishingEnvironment';
import {
  type FishingEnvironment,
  type FishingSpeciesScore,
  MIN_FRONT,
  scoreAllSpecies,
} from './fishingModel';
import { drivers as driverTexts, factors, fishing as texts } from './fishingTexts';
import { percentText, scoreLook } from './scoreLook';
import { useFishing } from './useFishing';

/** Usual size of the popup. In a small window, panels fold to make room for it. */
const POPUP_SIZE = { width: 350, height: 420 };
/**
 * A layout effect runs before the browser paints, so room is asked for before the popup is first
 * seen. The empty list keeps later renders from asking again.
 */
const useRoomForPopup = () => useLayoutEffect(() => makeRoom(POPUP_SIZE), []);

/** Popup content: gathers the conditions at the position that was clicked, and scores the species there. */
export function FishingHere({ position }: { position: LatLng }) {
  useRoomForPopup();
  const t = useText();
  const { lat, lng } = position;
  const isLandKnown = useLandReady();
  const isAshore = isLandKnown && isLand(lat, lng); // possible when the click came before the land data had loaded
  const [environment, setEnvironment] = useState<FishingEnvironment | null>(null);
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    // Nothing is requested until the land data are there, so a click ashore costs no requests.
    // Once they load, `isLandKnown` changes and the effect runs again.
    if (!isLandKnown || isAshore) return;
    const abort = new AbortController();
    // With a single point, `gatherEnvironments` puts a timeout on the depth, the species records
    // and the satellite data, so a slow service leaves an unknown value instead of holding up the
    // popup.
    gatherEnvironments([{ lat, lng }], abort.signal, setEnvironment).catch((error) => {
      // The cleanup below aborts the requests, which rejects this promise. That isn't a failure to
      // report.
      if (abort.signal.aborted) return;
      console.error(error);
      setFailed(true);
    });
    return () => abort.abort();
  }, [lat, lng, isLandKnown, isAshore]);
  if (environment) return <FishingScores position={position} decimals={4} environment={environment} />;
  return (
    <>
      <b>{t(texts.popupTitle)}</b>
      {isAshore ? (
        <div className={kit.note}>{t(texts.ashore)}</div>
      ) : hasFailed ? (
        <Notice signal="danger">{t(texts.failed)}</Notice>
      ) : (
        <div className={kit.note}>{t(texts.analyzing)}</div>
      )}
    </>
  );
}

function factsOf(place: FishingEnvironment, t: TextLookup): string[] {
  const { sstC, chlMgM3, depthM, sshM, sshGradientMperKm: slope } = place;
  // An unknown value leaves `false` in the list, which the filter below removes. Heights are in
  // metres and shown in cm with an explicit plus: 0.052 m becomes +5.2 cm. A slope in metres per
  // km is multiplied by 100 for cm and by 100 for the distance, so 0.002 becomes 20.
  const facts = [
    sstC !== null && `SST ${formatNumber(sstC, 1)}°C`,
    chlMgM3 !== null && `Chl ${chlorophyllText(chlMgM3)} mg/m³`,
    depthM !== null && t(texts.depth, { depth: Math.round(depthM) }),
    sshM !== null && `SLA ${sshM >= 0 ? '+' : ''}${formatNumber(100 * sshM, 1)} cm`,
    slope !== null && slope > MIN_FRONT && t(texts.front, { slope: formatNumber(slope * 10_000, 1) }), // in cm per 100 km
  ];
  // From this comparison TypeScript infers that only strings remain, which the return type needs.
  return facts.filter((fact) => fact !== false);
}

interface FishingScoresProps {
  position: LatLng;
  /** Precision of the position shown. */
  decimals: number;
  environment: FishingEnvironment;
}

/** Popup content: the scores in a cell of the scanned zone. */
export function FishingInZone(props: FishingScoresProps) {
  // Room is asked for here and in `FishingHere`, not in `FishingScores`. Otherwise a click's popup
  // would ask a second time when its scores replace the waiting text.
  useRoomForPopup();
  return <FishingScores {...props} />;
}

/**
 * A species' score with its rating. If OBIS hasn't told whether the species lives here, the score has no rating and says "if it
 * lives here".
 */
function ScoreText({ score, isRecorded }: Pick<FishingSpeciesScore, 'score' | 'isRecorded'>) {
  const t = useText();
  // Only `false` means that the search found no record nearby. With true or null, the score is
  // missing for another reason, so the general text is shown.
  if (score === null)
    return <span className={kit.note}>{t(isRecorded === false ? texts.notRecorded : texts.noScore)}</span>;
  if (isRecorded === null)
    return <span className={kit.note}>{t(texts.ifHere, { score: percentText(score) })}</span>;
  const { colour, label } = scoreLook(score);
  return (
    <b className="scaled" style={{ '--scale': colour } as CSSProperties}>
      {percentText(score)} {t(label)}
    </b>
  );
}

/** The conditions at a place, the score of each species with its reasons, and the factors that are unknown. */
function FishingScores({ position, decimals, environment }: FishingScoresProps) {
  const t = useText();
  const language = useContentLanguage();
  const filter = useFishing((s) => s.filter);
  const scores = scoreAllSpecies(environment, filter);
  // Temperature isn't among these, as a missing one replaces the whole list of species with a
  // notice. Records count as unknown as soon as one of the scored species has no answer. `flatMap`
  // drops the `false` entries and translates the rest.
  const unknownFactors = [
    environment.chlMgM3 === null && factors.chl,
    environment.depthM === null && factors.depth,
    environment.sshGradientMperKm === null && factors.ssh,
    environment.mhwCategory === null && factors.mhw,
    scores.some(({ isRecorded }) => isRecorded === null) && factors.recorded,
  ].flatMap((factor) => (factor ? t(factor) : []));
  return (
    <div className={styles.scores}>
      <b>{t(texts.popupTitle)}</b>
      <div className={kit.note}>
        {formatLatLng(position.lat, position.lng, decimals)} · {dayText(environment.gatheredMs, language)}
      </div>
      <div>{factsOf(environment, t).join(' · ')}</div>
      {environment.sstC === null ? (
        <Notice signal="warn">{t(texts.noTemperature)}</Notice>
      ) : (
        scores.map(({ species, score, isRecorded, drivers }) => (
          <div key={species.id}>
            <div className={styles.score}>
              <span>{t(species.label)}</span>
              <ScoreText score={score} isRecorded={isRecorded} />
            </div>
            {drivers.length > 0 && (
              <div className={kit.note}>{drivers.map((driver) => t(driverTexts[driver])).join(' · ')}</div>
            )}
          </div>
        ))
      )}
      {unknownFactors.length > 0 && (
        <div className={kit.note}>{t(texts.unknown, { what: unknownFactors.join(', ') })}</div>
      )}
      <i>{t(texts.disclaimer)}</i>
    </div>
  );
}
