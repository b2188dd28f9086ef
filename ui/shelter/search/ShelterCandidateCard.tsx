/*
 * Shows a shelter found by a search as a card that unfolds. The selection is kept outside: a press
 * on the head stores the shelter's id, or null to fold the card, and `isSelected` brings the
 * choice back in. Folded, the card shows a short line and the note on the entrance; unfolded,
 * `ShelterFacts` adds arrival, weather, warnings and the button to go there. Both parts use the
 * same test for a boat that is already there, so their texts agree.
 */
import { Button } from '@mantine/core';
import { compass8 } from '../../../common/compass';
import { reasonsText } from '../../ahead/danger/watchTexts';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { Notice } from '../../core/kit/signals';
import { setOverlay } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { showWay } from '../../core/session/useFlyTo';
import { place } from '../../harbours/harbourTexts';
import { POI_KINDS } from '../../harbours/pilot/poiKinds';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { dangerMessage } from '../../routing/departures/reasonText';
import { Score } from '../protection/AnchorageProtectionPanel';
import styles from './shelter.module.css';
import { goToShelter, isShelterRoute } from './shelterRoute';
import type { ShelterCandidate } from './shelters';
import { shelterTexts as texts } from './shelterTexts';
import type { KnownBy } from './situation';
import { selectShelter, useShelterSearch } from './useShelterSearch';

/** Gusts are shown if they exceed the wind by this much. */
const GUSTY_KN = 5;

/** Closer than this the boat is there, and needs no route. */
const THERE_NM = 0.5;

/**
 * Being a full record, it fails to compile if `KnownBy` gains a value without a text here.
 */
const THERE_TEXTS: Record<KnownBy, Text> = {
  fix: texts.isThere,
  reckoning: texts.isThere,
  plan: texts.isThereByPlan,
  departure: texts.isStart,
};

/** Says that a shelter lies where the search began; null elsewhere. */
function useThereText({ distanceNm }: ShelterCandidate): Text | null {
  const knownBy = useShelterSearch((s) => s.knownBy);
  // The limit is exclusive: 0.49 NM counts as there, 0.5 NM doesn't.
  return distanceNm < THERE_NM ? THERE_TEXTS[knownBy] : null;
}

/** Says whether the harbour's entrance breaks in an onshore sea, and whether the sea there is known. */
function BarNote({ candidate: { bar } }: { candidate: ShelterCandidate }) {
  const t = useText();
  // This has to be tested first: 'unknown' is truthy too, and would otherwise be reported below as
  // an entrance that breaks.
  if (bar === 'unknown') return <Notice signal="warn">{t(texts.barUnknown)}</Notice>;
  return bar && <div className={kit.note}>{t(place.breaks)}</div>;
}

/** A shelter's arrival time, weather and protection, and the button that makes it the destination. */
export function ShelterFacts({ candidate }: { candidate: ShelterCandidate }) {
  const t = useText();
  const language = useContentLanguage();
  const isSimulated = useBoat((s) => s.isSimulated);
  const isDestination = useUserRoutes((s) => isShelterRoute(activeRoute(s), candidate));
  const { kind, etaHours, arrivalMs, arrivalWind, arrivalWaves, protectionScore, worstAlert, isApproximate } =
    candidate;
  const { isWayKnown, isStayKnown, isOpenToGale, cyclone } = candidate;
  // The first reason that holds is shown: the boat is there, the shelter is already the
  // destination, or the boat is simulated. Without one the button appears. The hook call must stay
  // first, since behind a `||` it would be skipped in some renders, which React forbids.
  const reasonForNoRoute =
    useThereText(candidate) || (isDestination && texts.isGoal) || (isSimulated && texts.noGo);
  const gust = arrivalWind?.gust;
  // The loose comparison with null also covers undefined. With 12 knots of wind, a gust of 17
  // isn't shown but one of 18 is.
  const isGusty = arrivalWind && gust != null && gust - arrivalWind.speed > GUSTY_KN;
  // If only wind or only sea is known, both are listed, the other one as unknown; a single text
  // replaces them if both are missing. An anchorage shows its score, other kinds only whether they
  // are open to a gale. Of an unknown way and an unknown stay just one is reported, and the way
  // takes precedence.
  return (
    <>
      <div className={kit.note}>
        {t(texts.arrival, { hours: formatEtaHours(etaHours), time: dayAndClockText(arrivalMs, language) })}
        {isApproximate && ` · ${t(texts.approximate)}`}
      </div>
      <BarNote candidate={candidate} />
      <div className={styles.facts}>
        {arrivalWind || arrivalWaves ? (
          <>
            <span>
              {t(texts.wind)} {arrivalWind ? `${Math.round(arrivalWind.speed)} kts` : UNKNOWN}
              {isGusty && <b className="scaled"> G{Math.round(gust)}</b>}
            </span>
            <span>
              {t(texts.sea)} {arrivalWaves ? `${formatNumber(arrivalWaves.height, 1, language)} m` : UNKNOWN}
            </span>
          </>
        ) : (
          <span>{t(texts.weatherUnknown)}</span>
        )}
        {kind === 'anchorage' ? (
          <span>
            {t(texts.protection)} <Score score={protectionScore} />
          </span>
        ) : (
          <span>{t(isOpenToGale ? texts.isOpen : texts.notJudged)}</span>
        )}
      </div>
      {worstAlert && (
        <Notice signal="warn">{t(texts.metOnWay, { reasons: reasonsText(worstAlert, t) })}</Notice>
      )}
      {cyclone && <Notice signal="warn">{t(dangerMessage(cyclone.reason, { route: null, cyclone }))}</Notice>}
      {!(isWayKnown && isStayKnown) && (
        <Notice signal="warn">{t(isWayKnown ? texts.stayUnknown : texts.wayUnknown)}</Notice>
      )}
      {reasonForNoRoute ? (
        <div className={kit.note}>{t(reasonForNoRoute)}</div>
      ) : (
        <Button fullWidth size="lg" variant="filled" onClick={() => goToShelter(candidate)}>
          {t(texts.go)}
        </Button>
      )}
    </>
  );
}

interface ShelterCandidateCardProps {
  candidate: ShelterCandidate;
  /**
   * Set by the caller; the card holds no state of its own for it.
   */
  isSelected: boolean;
}

/** A shelter in the panel's list. A press unfolds its facts and shows the way on the chart. */
export function ShelterCandidateCard({ candidate, isSelected }: ShelterCandidateCardProps) {
  const t = useText();
  const language = useContentLanguage();
  const { id, name, kind, distanceNm, bearingDeg, protectionScore } = candidate;
  const { icon: Icon, colour } = POI_KINDS[kind];
  const thereText = useThereText(candidate);
  const toggle = () => {
    selectShelter(isSelected ? null : id);
    // This is still the value from before the press, so a press that folds the card ends here and
    // leaves the overlay and the chart's view as they are.
    if (isSelected) return;
    setOverlay('showShelterRoute', true);
    showWay(candidate.way);
  };
  // The remainder is taken after rounding, because 359.6 rounds to 360 and should read 0°.
  const bearing = `${formatLetters(compass8(bearingDeg), language)} (${Math.round(bearingDeg) % 360}°)`;
  // Once unfolded, the head drops the score and the text for a boat already there, which
  // `ShelterFacts` shows instead; distance and bearing stay. The note on the entrance appears in
  // both states, since `ShelterFacts` contains its own.
  return (
    <Card name={name} chosen={isSelected}>
      <button type="button" className={styles.head} aria-expanded={isSelected} onClick={toggle}>
        <Icon size={16} color={colour} aria-hidden />
        <span>
          <b>{name}</b>
        </span>
        <span>
          {thereText ? !isSelected && t(thereText) : `${formatNumber(distanceNm, 1, language)} NM ${bearing}`}{' '}
          {!isSelected && kind === 'anchorage' && <Score score={protectionScore} />}
        </span>
      </button>
      {isSelected ? <ShelterFacts candidate={candidate} /> : <BarNote candidate={candidate} />}
    </Card>
  );
}
