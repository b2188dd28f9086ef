/*
 * Renders one service from props and keeps no state of its own. The status picks a mark and a
 * label from a table, and the port reports are narrowed to those that block this service, which
 * become rows with a kill button each. Presses go up through `onAction` and `onKill`; what the
 * card says about the service changes only when the parent passes new props.
 */
import { Loader } from '@mantine/core';
import { Play, RotateCw, Square } from 'lucide-react';
import type { ListedService, PortHolder, PortReport, ServiceState } from '../../../common/servicesRegistry';
import { type Text, useText } from '../i18n/texts';
import { IconButton } from '../kit/IconButton';
import kit from '../kit/kit.module.css';
import { Card } from '../kit/lists';
import { type Condition, Notice, StateMark } from '../kit/signals';
import { common } from '../kit/texts';
import { KillButton } from './KillButton';
import { blockedPorts } from './ports';
import styles from './services.module.css';
import { config } from './texts';

/**
 * These words are also method names: `ServicesPanel` calls
 * `desktopBridge()?.services[action](id)`, so a new action needs a method of the same name there.
 */
export type ServiceAction = 'start' | 'stop' | 'restart';

/**
 * The `Record` over the status union makes the compiler demand an entry for each status. `stopped`
 * and `unknown` share the condition `off` and differ only in their label.
 */
const SERVICE_STATUS_STYLES: Record<ServiceState['status'], { condition: Condition; label: Text }> = {
  running: { condition: 'connected', label: config.servicesStatusRunning },
  starting: { condition: 'starting', label: config.servicesStatusStarting },
  stopped: { condition: 'off', label: config.servicesStatusStopped },
  error: { condition: 'failed', label: config.servicesStatusError },
  unknown: { condition: 'off', label: config.servicesStatusUnknown },
};

interface ServiceCardProps {
  service: ListedService;
  /**
   * The panel's whole list, not filtered for this service; `blockedPorts` does that.
   */
  reports: readonly PortReport[];
  busy: boolean;
  onAction: (action: ServiceAction) => void;
  onKill: (pid: number) => void;
}

/**
 * One local service of the desktop program: its state, its ports, what blocks them, and the buttons to start and stop
 * it.
 */
export function ServiceCard({ service, reports, busy, onAction, onKill }: ServiceCardProps) {
  const t = useText();
  const { status, kind } = service;
  const message = t(service.message);
  const label = t(service.label);
  const { condition, label: statusLabel } = SERVICE_STATUS_STYLES[status];
  // One row for each pair of port and holder: a blocked port with two holders gives two rows, each
  // with its own kill button. A blocked port whose report names no holder gives no row, and
  // without rows the notice is left out.
  const holders = blockedPorts(service, reports).flatMap(({ port, holders }) =>
    holders.map((holder) => ({ port, holder })),
  );
  return (
    <Card name={label}>
      <div className={styles.head}>
        <div className={styles.name}>
          <strong>{label}</strong>
          <div className={kit.note}>{t(service.description)}</div>
        </div>
        <StateMark condition={condition}>{t(statusLabel)}</StateMark>
        <span className={styles.kind}>{kind}</span>
        <Actions running={status === 'running'} busy={busy} onAction={onAction} />
      </div>
      <Facts service={service} />
      {message && <div className={`${kit.note} ${styles.message}`}>{message}</div>}
      {holders.length > 0 && (
        <div className={styles.blocked}>
          <Notice signal="warn" title={t(config.servicesBlockedTitle)}>
            {holders.map(({ port, holder }, i) => (
              <div key={i} className={styles.holder}>
                <span>{`port ${port} — ${nameOf(holder)}`}</span>
                <KillButton pid={holder.pid} onKill={onKill} />
              </div>
            ))}
          </Notice>
        </div>
      )}
    </Card>
  );
}

/**
 * Gives `python3 PID 77`, or `python3 PID 77 (root)` when the user is known.
 */
const nameOf = ({ command, pid, user }: PortHolder) => `${command} PID ${pid}${user ? ` (${user})` : ''}`;

type ActionsProps = Pick<ServiceCardProps, 'busy' | 'onAction'> & { running: boolean };

function Actions({ running, busy, onAction }: ActionsProps) {
  const t = useText();
  // Checked before the status, so that the card offers no further action while `busy` is set,
  // whatever the status says meanwhile.
  if (busy) return <Loader size={16} />;
  // Any status but `running` ends here, so `starting`, `error` and `unknown` offer Start as well,
  // without Restart or Stop.
  if (!running) {
    return <IconButton icon={Play} label={t(config.servicesStart)} onClick={() => onAction('start')} />;
  }
  return (
    <>
      <IconButton icon={RotateCw} label={t(config.servicesRestart)} onClick={() => onAction('restart')} />
      <IconButton icon={Square} label={t(config.servicesStop)} onClick={() => onAction('stop')} />
    </>
  );
}

/**
 * The actual port appears only if it is known and differs from the first configured one: with
 * ports 8049 and 8051, an actual port of 8051 is shown, 8049 is not.
 */
function Facts({ service: { ports, actualPort, endpoint } }: { service: ListedService }) {
  const t = useText();
  return (
    <div className={`${kit.note} ${styles.facts}`}>
      <span>
        {t(config.servicesPorts)}
        {t(common.colon)} {ports.join(', ')}
      </span>
      {actualPort && actualPort !== ports[0] && (
        <span>
          {t(config.servicesActualPort)}
          {t(common.colon)} {actualPort}
        </span>
      )}
      {endpoint && (
        <a href={endpoint} target="_blank" rel="noreferrer">
          {endpoint}
        </a>
      )}
    </div>
  );
}
