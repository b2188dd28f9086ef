import type { ReactNode } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatDegMin } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import styles from './card.module.css';

/** Where a place lies, in words and in degrees; its actions stand at the right. */
export function Where({ at, action, children }: { at: LatLng; action?: ReactNode; children?: ReactNode }) {
  const language = useContentLanguage();
  return (
    <div className={styles.where}>
      <div>
        {children && <div>{children}</div>}
        {formatDegMin(at.lat, true, language)} {formatDegMin(at.lng, false, language)}
      </div>
      {action}
    </div>
  );
}
