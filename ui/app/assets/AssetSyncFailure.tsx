/*
 * Shows the error message of a failed download in a panel that the user can close. Closing is
 * remembered only in this component and only for the current failure.
 */
import { Stack } from '@mantine/core';
import { OctagonX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Panel } from '../../core/kit/Panel';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useHostStatus } from '../../core/net/useHostStatus';
import { assetSync as texts } from './texts';

/** Says why the download of images and texts for use offline has failed, until it is closed or the download restarts. */
export function AssetSyncFailure() {
  const t = useText();
  const status = useHostStatus(desktopBridge()?.assetSync);
  const [isClosed, setClosed] = useState(false);
  const hasFailed = status?.phase === 'error';
  // Forgets the closing as soon as the phase is no longer 'error'. After a closed failure, a new
  // download that fails too opens the panel again; without this, it would stay hidden.
  useEffect(() => {
    if (!hasFailed) setClosed(false);
  }, [hasFailed]);
  if (!hasFailed || isClosed) return null;
  return (
    <div role="alert">
      <Panel icon={OctagonX} title={t(texts.errorTitle)} onClose={() => setClosed(true)}>
        <Stack gap="sm">
          <span style={{ overflowWrap: 'anywhere' }}>{t(status.message)}</span>
          <small>{t(texts.errorRetry)}</small>
        </Stack>
      </Panel>
    </div>
  );
}
