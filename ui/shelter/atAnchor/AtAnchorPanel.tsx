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
import { ProtectionContent, Score } from '../protection/AnchorageProtectionPanel';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';
import { leastSheltered, type ProtectionHour, rollingHour } from '../protection/protection';
import styles from '../protection/protection.module.css';
import { useProtection } from '../protection/useProtection';
import { atAnchorTexts as texts } from './atAnchorTexts';
import { type BetterPlaces, findBetterPlaces, type NearHarbour } from './betterPlaces';
import { useAtAnchor } from './useAtAnchor';

/** How the boat's own place is sheltered, and where she would lie better. */
export function AtAnchorPanel() {
  const at = useAtAnchor((s) => s.at);
  return at && <Here at={at} />;
}

function Here({ at }: { at: LatLng }) {
  const t = useText();
  const anchorage = useAtAnchor((s) => s.anchorage);
  const { protection, refresh } = useProtection(at);
  useInSight([at]);
  const hours = protection.phase === 'ready' ? protection.hours : null;
  const lowest = hours ? (leastSheltered(hours)?.scores?.overallScore ?? 0) : 100;
  const isPoor = lowest < PROTECTION_ALERT_THRESHOLD || (hours !== null && rollingHour(hours) !== null);
  const distance = anchorage && haversineNm(at.lat, at.lng, anchorage.lat, anchorage.lng);
  return (
    <div className={styles.body}>
      {anchorage && distance !== null && (
        <div className={kit.note}>
          {t(texts.lies, { distance: formatNumber(distance, 1), name: anchorage.name })}
          {anchorage.isApproximate && ` (${t(texts.approximate)})`}
        </div>
      )}
      <ProtectionContent protection={protection} refresh={refresh} />
      {hours && isPoor && <Better at={at} hours={hours} />}
    </div>
  );
}

function Better({ at, hours }: { at: LatLng; hours: readonly ProtectionHour[] }) {
  const t = useText();
  const [found, setFound] = useState<BetterPlaces | null>(null);
  useEffect(() => asyncEffect((signal) => findBetterPlaces(at, hours, setFound, signal)), [at, hours]);
  if (!found) return <Waiting lines={2}>{t(texts.searching)}</Waiting>;
  const { anchorages, ports, isSearching } = found;
  return (
    <>
      <Section title={t(texts.better)} note={isSearching && t(texts.searching)}>
        {anchorages.length === 0 && !isSearching && <Empty>{t(texts.none)}</Empty>}
        {anchorages.map((place) => (
          <Place key={place.id} place={place} />
        ))}
        {anchorages.length > 0 && <div className={kit.note}>{t(texts.lowestNote)}</div>}
      </Section>
      {ports.length > 0 && (
        <Section title={t(texts.ports)} note={t(texts.notJudged)}>
          {ports.map((place) => (
            <Place key={place.id} place={place} />
          ))}
        </Section>
      )}
    </>
  );
}

function Place({ place }: { place: NearHarbour }) {
  const t = useText();
  const { name, kind, lat, lng, distanceNm, lowest, isApproximate } = place;
  const Icon = kind === 'port' ? Ship : Anchor;
  return (
    <Row actions={lowest !== null && <Score score={lowest} />}>
      <RowButton title={t(texts.show, { name })} onClick={() => showPlace(lat, lng, 14)}>
        <Icon size={16} className={styles.firm} aria-hidden />
        <span>
          {name} <span className={kit.soft}>{formatNumber(distanceNm, 1)} NM</span>
          {isApproximate && <span className={kit.note}> {t(texts.approximate)}</span>}
        </span>
      </RowButton>
    </Row>
  );
}
