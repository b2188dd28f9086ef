/*
 * Draws a small button with a tooltip that hands its pid to `onKill`; asking for confirmation and
 * sending the signal are left to the caller.
 */
import { Button } from '@mantine/core';
import { useText } from '../i18n/texts';
import { Tooltip } from '../kit/Tooltip';
import { config } from './texts';

/** Ends the process that holds a port. */
export function KillButton({ pid, onKill }: { pid: number; onKill: (pid: number) => void }) {
  const t = useText();
  return (
    <Tooltip content={t(config.servicesKillTooltip)}>
      <Button size="xs" onClick={() => onKill(pid)}>
        {t(config.servicesKillBtn)}
      </Button>
    </Tooltip>
  );
}
