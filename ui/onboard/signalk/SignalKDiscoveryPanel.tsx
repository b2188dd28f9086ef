import { Button, Loader } from '@mantine/core';
import { RefreshCw } from 'lucide-react';
import type { ServiceId } from '../../../common/services';
import { type Text, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Row } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { StateMark } from '../../core/kit/signals';
import { service } from '../../core/net/services';
import { SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { fillSetting } from '../../core/settings/settingsDraft';
import { config } from './discoveryTexts';
import { useSignalKDiscovery } from './useSignalKDiscovery';

/** Ways to get a Signal K server, with a link for each. */
const SETUP: readonly (readonly [id: ServiceId, text: Text])[] = [
  ['signalKServer', config.discoverySetupNpm],
  ['openPlotter', config.discoverySetupOpenplotter],
  ['signalKDemo', config.discoverySetupDemo],
];

/** The list of discovered Signal K servers. Choosing one fills the address field above it; saving connects. */
export function SignalKDiscoveryPanel() {
  const t = useText();
  const { servers, scanning, refresh } = useSignalKDiscovery();
  return (
    <Section
      title={t(config.discoveryTitle)}
      note={
        <IconButton
          icon={RefreshCw}
          label={t(config.discoveryRefresh)}
          disabled={scanning}
          onClick={refresh}
        />
      }
    >
      {scanning && (
        <p role="status">
          <Loader size={12} /> {t(config.discoveryScanning)}
        </p>
      )}
      {servers.map(({ name, host, port, version, url }) => (
        <Row
          key={`${host}:${port}`}
          actions={
            <Button
              size="xs"
              aria-label={`${t(config.discoveryConnect)} ${name}`}
              onClick={() => fillSetting(SETTINGS_STORAGE_KEYS.signalKEndpoint, url)}
            >
              {t(config.discoveryConnect)}
            </Button>
          }
        >
          <StateMark condition="connected">{name}</StateMark>{' '}
          <span style={{ color: 'var(--soft)' }}>
            {host}:{port}
            {version && ` — v${version}`}
          </span>
        </Row>
      ))}
      {!scanning && servers.length === 0 && <Setup />}
    </Section>
  );
}

/** Shown when no server was found. */
function Setup() {
  const t = useText();
  return (
    <div style={{ color: 'var(--soft)' }}>
      <strong>{t(config.discoveryNone)}</strong>
      <br />
      {t(config.discoveryNoneHint)}
      <p>{t(config.discoverySetupTitle)}</p>
      {SETUP.map(([id, text]) => (
        <div key={id}>
          →{' '}
          <a href={service(id).url} target="_blank" rel="noreferrer" style={{ color: 'var(--accent)' }}>
            {t(text)}
          </a>
        </div>
      ))}
    </div>
  );
}
