import type { ReactNode } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatDegMin } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import styles from './card.module.css';

/** The head of a place's card: its region, coordinates and action buttons. */
export function PlaceHeader({
  at,
  action,
  children,
}: {
  at: LatLng;
  action?: ReactNode;
  children?: ReactNode;
}) {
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
