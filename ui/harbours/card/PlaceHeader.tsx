import type { ReactNode } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatDegMin } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import styles from './card.module.css';

/** The head of a place's card: a line about the place, such as its country, then its coordinates and the action buttons. */
export function PlaceHeader({
  position,
  action,
  children,
}: {
  position: LatLng;
  action?: ReactNode;
  children?: ReactNode;
}) {
  const language = useContentLanguage();
  return (
    <div className={styles.header}>
      <div>
        {children && <div>{children}</div>}
        {formatDegMin(position.lat, true, language)} {formatDegMin(position.lng, false, language)}
      </div>
      {action}
    </div>
  );
}
