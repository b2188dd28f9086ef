import { Button, NumberInput, TextInput } from '@mantine/core';
import { useEffect, useState } from 'react';
import type { BridgeSendResult } from '../../../common/nmeaBridge';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Failed } from '../../core/kit/phases';
import { type Condition, Notice, StateMark } from '../../core/kit/signals';
import { useBoat } from '../../core/session/useBoat';
import styles from '../planning.module.css';
import type { CalculatedRoute } from '../routes/userRoute';
import { axiomSettings, checkBridgeHealth, isPort, sendRouteToBridge } from './plotterBridge';
import type { RouteToExport } from './plotterGpx';
import { routeStats, sendFailures } from './texts';

const LOOK_MS = 5000;

const BRIDGE = {
  unchecked: { condition: 'starting', text: routeStats.checkingBridge },
  ready: { condition: 'off', text: routeStats.bridgeReady },
  offline: { condition: 'failed', text: routeStats.bridgeOffline },
} as const satisfies Record<string, { condition: Condition; text: unknown }>;

/** Whether the bridge is ready, looked at as long as the panel is open. */
function useBridge(): keyof typeof BRIDGE {
  const [bridge, setBridge] = useState<keyof typeof BRIDGE>('unchecked');
  useEffect(() => {
    let left = false;
    const look = async () => {
      const ready = await checkBridgeHealth();
      if (!left) setBridge(ready ? 'ready' : 'offline');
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
export function PlotterPanel({
  route,
  prepare,
}: {
  route: CalculatedRoute;
  prepare: () => Promise<RouteToExport | null>;
}) {
  const t = useText();
  const bridge = useBridge();
  const isSimulated = useBoat((s) => s.isSimulated);
  const [settings, setSettings] = useState(axiomSettings.read);
  const [sending, setSending] = useState(false);
  /** As typed: half a port is none yet, and isn't stored. */
  const [port, setPort] = useState<string | number>(settings.port);
  const [last, setLast] = useState<{ route: CalculatedRoute; result: BridgeSendResult } | null>(null);
  const change = (changed: Partial<typeof settings>) => {
    const next = { ...settings, ...changed };
    setSettings(next);
    axiomSettings.write(next);
  };
  const send = async () => {
    const tell = (result: BridgeSendResult) => setLast({ route, result });
    setLast(null);
    if (!settings.host.trim()) return tell({ ok: false, error: t(routeStats.enterAxiomIp) });
    if (!isPort(Number(port))) return tell({ ok: false, error: t(routeStats.noSuchPort) });
    setSending(true);
    try {
      const prepared = await prepare();
      if (prepared) tell(await sendRouteToBridge(prepared, settings));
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
      {bridge === 'ready' && <p className={kit.soft}>{t(routeStats.plotterUnknown)}</p>}
      {bridge === 'offline' && <p className={kit.soft}>{t(routeStats.bridgeHelp)}</p>}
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
          value={port}
          error={port !== '' && !isPort(Number(port)) && t(routeStats.noSuchPort)}
          onChange={(value) => {
            setPort(value);
            if (isPort(Number(value))) change({ port: Number(value) });
          }}
        />
      </div>
      <p className={kit.soft}>{t(routeStats.replacesPoints)}</p>
      {isSimulated && <Notice signal="warn">{t(routeStats.notSimulated)}</Notice>}
      <Button variant="filled" disabled={isSimulated || bridge !== 'ready'} loading={sending} onClick={send}>
        {t(sending ? routeStats.sending : routeStats.sendViaNmea)}
      </Button>
      {last?.route === route && (
        <Outcome result={last.result} plotter={`${settings.host}:${settings.port}`} />
      )}
    </>
  );
}

function Outcome({ result, plotter }: { result: BridgeSendResult; plotter: string }) {
  const t = useText();
  if (result.ok) return <Notice signal="good">{t(routeStats.sentencesSent, { count: result.sent })}</Notice>;
  const { error, why, sent } = result;
  return (
    <Failed title={t(routeStats.sendFailed)}>
      {why ? t(sendFailures[why], { plotter }) : error} {!!sent && t(routeStats.sentBefore, { count: sent })}
    </Failed>
  );
}
