import { Stack } from '@mantine/core';
import { OctagonX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Panel } from '../../core/kit/Panel';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useHostStatus } from '../../core/net/useHostStatus';
import { assetSync as texts } from './texts';

/** Which pictures and texts couldn't be fetched, until it is put away or tried again. */
export function AssetSyncFailure() {
  const t = useText();
  const status = useHostStatus(desktopBridge()?.assetSync);
  const [isPutAway, setPutAway] = useState(false);
  const hasFailed = status?.phase === 'error';
  useEffect(() => {
    if (!hasFailed) setPutAway(false);
  }, [hasFailed]);
  if (!hasFailed || isPutAway) return null;
  return (
    <div role="alert">
      <Panel icon={OctagonX} title={t(texts.errorTitle)} onClose={() => setPutAway(true)}>
        <Stack gap="sm">
          <span style={{ overflowWrap: 'anywhere' }}>{t(status.message)}</span>
          <small>{t(texts.errorRetry)}</small>
        </Stack>
      </Panel>
    </div>
  );
}
