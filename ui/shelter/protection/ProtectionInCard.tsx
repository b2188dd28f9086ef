import { haversineNm } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { useAtAnchor } from '../atAnchor/useAtAnchor';
import { AnchorageProtectionPanel } from './AnchorageProtectionPanel';
import { protection as texts } from './protectionTexts';

/** A boat this near counts as lying at the anchorage, whose stored position can be half a mile off. */
const AT_ANCHORAGE_NM = 1;

/**
 * Shows in an anchorage's card how well it is protected from wind and sea. Not shown for harbours, because the terrain data
 * lack their moles.
 */
export function ProtectionInCard({ place }: { place: CardPlace }) {
  const t = useText();
  const boat = useAtAnchor((s) => s.position);
  if (place.kind !== 'anchorage') return null;
  const isBoatThere =
    boat !== null && haversineNm(boat.lat, boat.lng, place.lat, place.lng) <= AT_ANCHORAGE_NM;
  return (
    <>
      <AnchorageProtectionPanel place={isBoatThere ? boat : place} isShort />
      {isBoatThere && <div className={kit.note}>{t(texts.ownPosition)}</div>}
    </>
  );
}
