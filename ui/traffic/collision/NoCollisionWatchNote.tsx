import { useText } from '../../core/i18n/texts';
import { NoWatchNote } from '../../core/map/NoWatchNote';
import { toggleOverlay } from '../../core/session/overlays';
import { collision } from '../texts';
import { dismissNotice } from './unwatched';

/** Notice on the chart that ships are near and the collision watch is switched off. */
export function NoCollisionWatchNote() {
  const t = useText();
  return (
    <NoWatchNote
      watch="collisions"
      title={t(collision.none)}
      onSwitchOn={() => toggleOverlay('showCPATCPA')}
      onDismiss={dismissNotice}
    >
      {t(collision.isOff)}
    </NoWatchNote>
  );
}
