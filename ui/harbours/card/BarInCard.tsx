import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { Chip } from '../../core/kit/signals';
import { place as texts } from '../harbourTexts';
import { isBehindBar } from '../pilot/isBehindBar';

/** Says on a harbour's card that its entrance breaks in an onshore sea. */
export function BarInCard({ place }: { place: CardPlace }) {
  const t = useText();
  return (
    place.kind !== 'other' &&
    isBehindBar(place) && (
      <div>
        <Chip signal="warn">{t(texts.breaks)}</Chip>
      </div>
    )
  );
}
