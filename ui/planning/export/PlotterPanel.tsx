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

const CHECK_MS = 5000;

const BRIDGE = {
  unchecked: { condition: 'starting', text: routeStats.checkingBridge },
  ready: { condition: 'off', text: routeStats.bridgeReady },
  offline: { condition: 'failed', text: routeStats.bridgeOffline },
} as const satisfies Record<string, { condition: Condition; text: unknown }>;

/** State of the NMEA bridge, the local service that sends routes to plotters. Checked every five seconds. */
function useBridge(): keyof typeof BRIDGE {
  const [bridge, setBridge] = useState<keyof typeof BRIDGE>('unchecked');
  useEffect(() => {
    const check = async () => setBridge((await checkBridgeHealth()) ? 'ready' : 'offline');
    void check();
    const timer = setInterval(check, CHECK_MS);
    return () => clearInterval(timer);
  }, []);
  return bridge;
}

interface PlotterPanelProps {
  route: CalculatedRoute;
  /** Returns what to send; null if the sailor cancels. */
  prepare: () => Promise<RouteToExport | null>;
}

/** Sends the route to a plotter on the boat's network. */
export function PlotterPanel({ route, prepare }: PlotterPanelProps) {
  const t = useText();
  const bridge = useBridge();
  const isSimulated = useBoat((s) => s.isSimulated);
  const [settings, setSettings] = useState(axiomSettings.read);
  const [isSending, setSending] = useState(false);
  /** The port as typed. It is stored in the settings only while it is valid. */
  const [port, setPort] = useState<string | number>(settings.port);
  const [outcome, setOutcome] = useState<{ route: CalculatedRoute; result: BridgeSendResult } | null>(null);
  const changeSettings = (change: Partial<typeof settings>) => {
    const newSettings = { ...settings, ...change };
    setSettings(newSettings);
    axiomSettings.write(newSettings);
  };
  const send = async () => {
    const showResult = (result: BridgeSendResult) => setOutcome({ route, result });
    setOutcome(null);
    if (!settings.host.trim()) return showResult({ ok: false, error: t(routeStats.enterAxiomIp) });
    if (!isPort(Number(port))) return showResult({ ok: false, error: t(routeStats.noSuchPort) });
    setSending(true);
    try {
      const routeToSend = await prepare();
      if (routeToSend) showResult(await sendRouteToBridge(routeToSend, settings));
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
          onChange={(event) => changeSettings({ host: event.currentTarget.value })}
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
            if (isPort(Number(value))) changeSettings({ port: Number(value) });
          }}
        />
      </div>
      <p className={kit.soft}>{t(routeStats.replacesPoints)}</p>
      {isSimulated && <Notice signal="warn">{t(routeStats.notSimulated)}</Notice>}
      <Button
        variant="filled"
        disabled={isSimulated || bridge !== 'ready'}
        loading={isSending}
        onClick={send}
      >
        {t(isSending ? routeStats.sending : routeStats.sendViaNmea)}
      </Button>
      {outcome?.route === route && (
        <Outcome result={outcome.result} plotter={`${settings.host}:${settings.port}`} />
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
