import type { CardPlace } from '../../core/feature';
import { AnchorageProtectionPanel } from './AnchorageProtectionPanel';

/** In the card of an anchorage. Harbours have moles, of which nobody here knows. */
export const ProtectionInCard = ({ place }: { place: CardPlace }) =>
  place.kind === 'anchorage' ? <AnchorageProtectionPanel at={place} isShort /> : null;
