import { haversineNm } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { useAtAnchor } from '../atAnchor/useAtAnchor';
import { AnchorageProtectionPanel } from './AnchorageProtectionPanel';
import { protection as texts } from './protectionTexts';

/** A boat within a mile lies there: a place's position can be half a mile off. */
const THERE_NM = 1;

/** In the card of an anchorage. Harbours have moles, of which nobody here knows. */
export function ProtectionInCard({ place }: { place: CardPlace }) {
  const t = useText();
  const boat = useAtAnchor((s) => s.at);
  if (place.kind !== 'anchorage') return null;
  const isThere = boat !== null && haversineNm(boat.lat, boat.lng, place.lat, place.lng) <= THERE_NM;
  return (
    <>
      <AnchorageProtectionPanel at={isThere ? boat : place} isShort />
      {isThere && <div className={kit.note}>{t(texts.ownPosition)}</div>}
    </>
  );
}
