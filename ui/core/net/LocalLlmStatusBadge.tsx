/*
 * Condenses the status from `useLocalLlm` into a button that opens a popover with the details. One
 * `state` decides the mark, the label and whether the popover offers a restart, and `open` is
 * shared by the popover and the tooltip.
 */
import { Button, Popover, Progress } from '@mantine/core';
import { useState } from 'react';
import type { LlmServerStatus } from '../../../common/llmServer';
import { formatWithUnit } from '../i18n/format';
import { useText } from '../i18n/texts';
import { type Condition, StateMark } from '../kit/signals';
import { Tooltip } from '../kit/Tooltip';
import styles from './net.module.css';
import { llm } from './texts';
import { useLocalLlm } from './useLocalLlm';

/**
 * The `Record` type makes the compiler demand an entry for each state. `downloading` shares its
 * mark with `starting`, so only the label and the percentage tell them apart.
 */
const conditions: Record<LlmServerStatus['state'], Condition> = {
  starting: 'starting',
  downloading: 'starting',
  running: 'connected',
  stopped: 'off',
  error: 'failed',
};

/** Shows the state of the local language model, with a button to restart it. */
export function LocalLlmStatusBadge({ className = '' }: { className?: string }) {
  const t = useText();
  const { status, restart } = useLocalLlm();
  const [open, setOpen] = useState(false);
  if (!status || status.isMissing) return null;
  const { state, progress } = status;
  const message = t(status.message);
  // Undefined outside a download, so a leftover progress isn't shown: 42 gives a number and a bar
  // while downloading, but neither while starting. The checks below compare with undefined, so 0
  // is still shown.
  const percent = state === 'downloading' ? progress : undefined;
  // The tooltip gets no content while the popover is open, since that shows the same message.
  return (
    <Tooltip content={open ? null : message}>
      <span className={className}>
        <Popover position="bottom-end" width={256} trapFocus opened={open} onChange={setOpen}>
          <Popover.Target>
            <Button
              size="xs"
              variant="subtle"
              color="gray"
              aria-label={t(llm[state])}
              onClick={() => setOpen(!open)}
            >
              <StateMark condition={conditions[state]}>
                {state !== 'running' && <span className={styles.badgeLabel}>{t(llm[state])}</span>}
                {percent !== undefined && ` ${formatWithUnit(percent, '%')}`}
              </StateMark>
            </Button>
          </Popover.Target>
          <Popover.Dropdown>
            <div>{message}</div>
            {percent !== undefined && <Progress value={percent} mt="sm" aria-label={t(llm.downloading)} />}
            {(state === 'error' || state === 'stopped') && (
              <Button mt="sm" size="xs" onClick={restart}>
                {t(llm.restart)}
              </Button>
            )}
          </Popover.Dropdown>
        </Popover>
      </span>
    </Tooltip>
  );
}
