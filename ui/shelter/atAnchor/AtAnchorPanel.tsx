/*
 * Shows how sheltered the boat's own anchorage is and, if that is poor, where it would lie better.
 * The position comes from the `useAtAnchor` store and leads to the hours of protection, from which
 * the lowest score is taken. Those same hours go on to the search for better places, which starts
 * only once they are ready and found poor. Its results arrive through a state setter, so the list
 * can fill while the search goes on.
 */
import { Anchor, Ship } from 'lucide-react';
import { useEffect, useState } from 'react';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { asyncEffect } from '../../core/asyncEffect';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Empty, Waiting } from '../../core/kit/phases';
import { showPlace } from '../../core/session/useFlyTo';
import { useInSight } from '../../core/session/useInSight';
import { place as placeTexts } from '../../harbours/harbourTexts';
import { ProtectionContent, Score } from '../protection/AnchorageProtectionPanel';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';
import { leastSheltered, type ProtectionHour, rollingHour } from '../protection/protection';
import styles from '../protection/protection.module.css';
import { useProtection } from '../protection/useProtection';
import { atAnchorTexts as texts } from './atAnchorTexts';
import { type BetterPlaces, findBetterPlaces, type NearHarbour } from './betterPlaces';
import { useAtAnchor } from './useAtAnchor';

/** How well the anchorage protects the boat that lies there. Also lists better places nearby if the protection is poor. */
export function AtAnchorPanel() {
  const position = useAtAnchor((s) => s.position);
  // The split into two components lets the hooks below count on a position, since hooks can't be
  // called conditionally.
  return position && <OwnAnchorage position={position} />;
}

function OwnAnchorage({ position }: { position: LatLng }) {
  const t = useText();
  const anchorage = useAtAnchor((s) => s.anchorage);
  const { protection, refresh } = useProtection(position);
  useInSight([position]);
  const hours = protection.phase === 'ready' ? protection.hours : null;
  // Hours without any score count as 0, thus as poor, so that missing knowledge leads to a search
  // rather than to silence. The 100 merely stands in until the hours are ready.
  const lowestScore = hours ? (leastSheltered(hours)?.scores?.overallScore ?? 0) : 100;
  // A rolling hour makes the anchorage poor even if its lowest score reaches the threshold.
  const isPoor = lowestScore < PROTECTION_ALERT_THRESHOLD || (hours !== null && rollingHour(hours) !== null);
  // Without a known anchorage there is no distance. The check below compares with null, so a
  // distance of 0 still gets its note.
  const distanceNm = anchorage && haversineNm(position.lat, position.lng, anchorage.lat, anchorage.lng);
  return (
    <div className={styles.body}>
      {anchorage && distanceNm !== null && (
        <div className={kit.note}>
          {t(texts.lies, { distance: formatNumber(distanceNm, 1), name: anchorage.name })}
          {anchorage.isApproximate && ` (${t(texts.approximate)})`}
        </div>
      )}
      <ProtectionContent protection={protection} refresh={refresh} />
      {hours && isPoor && <BetterPlacesList position={position} hours={hours} />}
    </div>
  );
}

function BetterPlacesList({ position, hours }: { position: LatLng; hours: readonly ProtectionHour[] }) {
  const t = useText();
  const [places, setPlaces] = useState<BetterPlaces | null>(null);
  // Searches again when the position or the hours change, compared by identity: pass the array as
  // it came from `useProtection`, since a copy made on each render would restart the search each
  // time. Places already found stay on screen until the new search reports.
  useEffect(
    () => asyncEffect((signal) => findBetterPlaces(position, hours, setPlaces, signal)),
    [position, hours],
  );
  if (!places) return <Waiting lines={2}>{t(texts.searching)}</Waiting>;
  // While `isSearching` is true, an empty list of anchorages means "none yet", so the text that
  // there are none waits for the end. Ports have no such text: their section is left out while
  // empty.
  const { anchorages, ports, isSearching } = places;
  return (
    <>
      <Section title={t(texts.better)} note={isSearching && t(texts.searching)}>
        {anchorages.length === 0 && !isSearching && <Empty>{t(texts.none)}</Empty>}
        {anchorages.map((place) => (
          <PlaceRow key={place.id} place={place} />
        ))}
        {anchorages.length > 0 && <div className={kit.note}>{t(texts.lowestNote)}</div>}
      </Section>
      {ports.length > 0 && (
        <Section title={t(texts.ports)} note={t(texts.notJudged)}>
          {ports.map((place) => (
            <PlaceRow key={place.id} place={place} />
          ))}
        </Section>
      )}
    </>
  );
}

function PlaceRow({ place }: { place: NearHarbour }) {
  const t = useText();
  const { name, kind, lat, lng, distanceNm, lowestScore, isApproximate, hasBar } = place;
  const Icon = kind === 'port' ? Ship : Anchor;
  // Compared with null because 0 is a real score, and the one most worth showing; a place that
  // wasn't scored gets no badge.
  return (
    <Row actions={lowestScore !== null && <Score score={lowestScore} />}>
      <RowButton title={t(texts.show, { name })} onClick={() => showPlace(lat, lng, 14)}>
        <Icon size={16} className={styles.noShrink} aria-hidden />
        <span>
          {name} <span className={kit.soft}>{formatNumber(distanceNm, 1)} NM</span>
          {isApproximate && <span className={kit.note}> {t(texts.approximate)}</span>}
          {hasBar && <div className={kit.note}>{t(placeTexts.breaks)}</div>}
        </span>
      </RowButton>
    </Row>
  );
}
