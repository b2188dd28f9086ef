import { Button, NumberInput, TextInput } from '@mantine/core';
import { useEffect, useState } from 'react';
import type { BridgeSendResult } from '../../../common/nmeaBridge';
import { useText } from '../../core/i18n/texts';
import { Failed } from '../../core/kit/phases';
import { type Condition, Notice, StateMark } from '../../core/kit/signals';
import styles from '../planning.module.css';
import { axiomSettings, checkBridgeHealth, DEFAULT_AXIOM_SETTINGS, sendRouteToBridge } from './plotterBridge';
import type { RouteToExport } from './plotterGpx';
import { routeStats } from './texts';

const LOOK_MS = 5000;

const BRIDGE = {
  unchecked: { condition: 'starting', text: routeStats.checkingBridge },
  connected: { condition: 'connected', text: routeStats.bridgeConnected },
  offline: { condition: 'failed', text: routeStats.bridgeOffline },
} as const satisfies Record<string, { condition: Condition; text: unknown }>;

/** Whether the bridge is ready, looked at as long as the panel is open. */
function useBridge(): keyof typeof BRIDGE {
  const [bridge, setBridge] = useState<keyof typeof BRIDGE>('unchecked');
  useEffect(() => {
    let left = false;
    const look = async () => {
      const ready = await checkBridgeHealth();
      if (!left) setBridge(ready ? 'connected' : 'offline');
    };
    void look();
    const timer = setInterval(look, LOOK_MS);
    return () => {
      left = true;
      clearInterval(timer);
    };
  }, []);
  return bridge;
}

/** Sends the route to a plotter on the boat's network. */
export function PlotterPanel({ prepare }: { prepare: () => Promise<RouteToExport | null> }) {
  const t = useText();
  const bridge = useBridge();
  const [settings, setSettings] = useState(axiomSettings.read);
  const [sending, setSending] = useState(false);
  const [result, setResult] = useState<BridgeSendResult | null>(null);
  const change = (changed: Partial<typeof settings>) => {
    const next = { ...settings, ...changed };
    setSettings(next);
    axiomSettings.write(next);
  };
  const send = async () => {
    setResult(null);
    if (!settings.host.trim()) return setResult({ ok: false, error: t(routeStats.enterAxiomIp) });
    setSending(true);
    try {
      const route = await prepare();
      if (route) setResult(await sendRouteToBridge(route, settings));
    } finally {
      setSending(false);
    }
  };
  const { condition, text } = BRIDGE[bridge];
  return (
    <>
      <div className={styles.plotterHead}>
        <b>{t(routeStats.raymarineAxiom)}</b>
        <StateMark condition={condition}>{t(text)}</StateMark>
      </div>
      {bridge === 'offline' && <p className={styles.soft}>{t(routeStats.bridgeHelp)}</p>}
      <div className={styles.fields}>
        <TextInput
          label={t(routeStats.axiomIp)}
          placeholder="192.168.1.50"
          value={settings.host}
          onChange={(event) => change({ host: event.currentTarget.value })}
        />
        <NumberInput
          label={t(routeStats.port)}
          hideControls
          allowDecimal={false}
          allowNegative={false}
          value={settings.port}
          onChange={(value) => change({ port: Number(value) || DEFAULT_AXIOM_SETTINGS.port })}
        />
      </div>
      <p className={styles.soft}>{t(routeStats.replacesPoints)}</p>
      <Button variant="filled" disabled={bridge !== 'connected'} loading={sending} onClick={send}>
        {t(sending ? routeStats.sending : routeStats.sendViaNmea)}
      </Button>
      {result?.ok && <Notice signal="good">{t(routeStats.sentencesSent, { count: result.sent })}</Notice>}
      {result && !result.ok && <Failed title={t(routeStats.sendFailed)}>{result.error}</Failed>}
    </>
  );
}
