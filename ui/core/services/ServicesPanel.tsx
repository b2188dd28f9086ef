/*
 * Shows the polled services and lets the user start, stop or restart them and end processes that
 * hold ports. `useServices` delivers a snapshot of services and port reports, from which the
 * conflicts, the cards and the other listeners are derived on each render. Commands go the other
 * way, through `run`: it clears the old failure, awaits the desktop bridge, keeps a new failure
 * for the notice and then refreshes, so that the outcome shows without waiting for the next poll.
 */
import { MonitorDown, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { type Words, wordsOf } from '../../../common/fault';
import type { ListedService, PortReport, ServiceActionResult } from '../../../common/servicesRegistry';
import { type Message, useText } from '../i18n/texts';
import { IconButton } from '../kit/IconButton';
import kit from '../kit/kit.module.css';
import { Section } from '../kit/Panel';
import { Empty, Waiting } from '../kit/phases';
import { confirmed } from '../kit/questions';
import { Notice } from '../kit/signals';
import { desktopBridge } from '../net/desktopBridge';
import { KillButton } from './KillButton';
import { otherListeners, portConflicts } from './ports';
import { type ServiceAction, ServiceCard } from './ServiceCard';
import styles from './services.module.css';
import { config } from './texts';
import { useServices } from './useServices';

/** The settings' list of the desktop program's local services: which run, and which processes hold their ports. */
export function ServicesPanel() {
  const t = useText();
  // The check sits outside `Services`, so that its hooks, and with them the polling timer, are
  // mounted only where there is a bridge.
  return desktopBridge() ? <Services /> : <Empty icon={MonitorDown}>{t(config.servicesDesktopOnly)}</Empty>;
}

function Services() {
  const t = useText();
  // A failed poll leaves `now` as it was, so the last list stays on screen.
  const { now, asking, refresh } = useServices();
  const [busyId, setBusyId] = useState<string | null>(null);
  // Holds untranslated messages; `t` is applied on render.
  const [failure, setFailure] = useState<{ title: Message; message: Words } | null>(null);

  // The caller has already started the action when its promise arrives here. Without a bridge it
  // is undefined; then no failure is reported and only the refresh follows.
  async function run(title: Message, action: Promise<ServiceActionResult> | undefined) {
    setFailure(null);
    // A rejection takes the shape of a refused action, so both end in the same notice and neither
    // skips the refresh.
    const result = await action?.catch((error: unknown) => ({ ok: false, message: wordsOf(error) }));
    if (result && !result.ok) setFailure({ title, message: result.message });
    // Awaited so that `act` keeps the loader until this request has come back; otherwise the
    // buttons for the old status would return first.
    await refresh();
  }
  async function act({ id, label }: ListedService, action: ServiceAction) {
    setBusyId(id);
    await run(
      { text: config.servicesActionFailed, values: { service: { text: label } } },
      desktopBridge()?.services[action](id),
    );
    setBusyId(null);
  }
  // The pid is that of the pressed row, even if the list is refreshed while the question is open.
  // On POSIX systems a process can handle or ignore SIGTERM, so the port may still be held after a
  // successful call.
  async function kill(pid: number) {
    const question = { title: t(config.servicesKillConfirm, { pid }), action: t(config.servicesKillBtn) };
    if (!(await confirmed({ ...question, destroys: true }))) return;
    await run({ text: config.servicesKillFailed }, desktopBridge()?.services.killPid(pid, 'SIGTERM'));
  }

  return (
    <Section
      title={t(config.servicesTitle)}
      note={
        <IconButton icon={RefreshCw} label={t(config.servicesRefresh)} disabled={asking} onClick={refresh} />
      }
    >
      <div className={styles.panel}>
        <p className={kit.note}>{t(config.servicesSubtitle)}</p>
        {failure && (
          <Notice signal="danger" title={t(failure.title)}>
            {t(failure.message)}
          </Notice>
        )}
        {!now && <Waiting>{t(config.servicesWaiting)}</Waiting>}
        {now && <Conflicts services={now.services} />}
        {now?.services.map((service) => (
          <ServiceCard
            key={service.id}
            service={service}
            reports={now.ports}
            busy={service.id === busyId}
            onAction={(action) => act(service, action)}
            onKill={kill}
          />
        ))}
        {now && <OtherListeners reports={now.ports} onKill={kill} />}
      </div>
    </Section>
  );
}

/**
 * Goes by the claimed ports alone, so a conflict shows even if neither service runs. If `tide`
 * claims 8049 and `climate` claims 8049 and 8051, the count is 1 and the row names port 8049 with
 * `tide + climate`.
 */
function Conflicts({ services }: { services: readonly ListedService[] }) {
  const t = useText();
  const conflicts = portConflicts(services);
  if (conflicts.length === 0) return null;
  return (
    <Notice signal="warn" title={t(config.servicesConflictsTitle, { count: conflicts.length })}>
      {conflicts.map(({ port, ids }) => (
        <div key={port}>{t(config.servicesConflictRow, { port, services: ids.join(' + ') })}</div>
      ))}
      <div className={kit.note}>{t(config.servicesConflictHint)}</div>
    </Notice>
  );
}

/**
 * A port can appear here and as blocked in a card at once, since this list doesn't ask whether a
 * service claims it. Each row names all holders, but its button acts on the first.
 */
function OtherListeners({
  reports,
  onKill,
}: {
  reports: readonly PortReport[];
  onKill: (pid: number) => void;
}) {
  const t = useText();
  const otherPorts = otherListeners(reports);
  if (otherPorts.length === 0) return null;
  return (
    <Section title={t(config.servicesOtherHolders)}>
      {otherPorts.map(({ port, holders }) => (
        <div key={port} className={styles.holder}>
          <span>
            port {port} {holders.map(({ command, pid }) => `${command} (${pid})`).join(', ')}
          </span>
          {holders[0] && <KillButton pid={holders[0].pid} onKill={onKill} />}
        </div>
      ))}
    </Section>
  );
}
