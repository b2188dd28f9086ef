import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import type { RoutedRoute } from '../isochroneResult';
import { waiting as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';

/** Lists the waits on a passage. If one of them is for bad weather to pass, a sentence warns against sailing on. */
export function Waits({ route }: { route: RoutedRoute }) {
  const t = useText();
  const isUnderWay = useIsochroneRouting((s) => s.result?.isUnderWay);
  const waits = waitsOf(route);
  if (waits.length === 0) return null;
  return (
    <Notice signal="warn" title={t(texts.title)}>
      {waits.map((wait) => (
        <div key={wait.time}>{waitText(wait, t)}.</div>
      ))}
      {waits.some(({ isForStream }) => !isForStream) && t(texts.beyondLimits)}{' '}
      {!isUnderWay && t(texts.leaveLater)}
    </Notice>
  );
}
