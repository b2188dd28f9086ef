import type { ReactNode } from 'react';
import { useText } from '../../core/i18n/texts';
import { Empty, Failed } from '../../core/kit/phases';
import { tides } from '../oceanTexts';
import { mayHaveTideServer } from './tideService';

interface TidesOfflineProps {
  onRetry: () => void;
  isOffline?: boolean;
  children?: ReactNode;
}

/** Says that there are no tides. On another device than the desktop program's, trying again can't help. */
export function TidesOffline({ onRetry, isOffline = false, children }: TidesOfflineProps) {
  const t = useText();
  if (!mayHaveTideServer()) return <Empty>{t(tides.desktopOnly)}</Empty>;
  return (
    <Failed isOffline={isOffline} title={t(tides.offline)} onRetry={onRetry}>
      {children}
    </Failed>
  );
}
