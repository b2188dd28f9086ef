import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { stopScenario } from './beforeScenario';
import { SIM_TACK_EVENT } from './simulate';
import { simulations } from './simulationTexts';
import { useSimulatedSignalK } from './useSimulatedSignalK';

/** Buttons in the panel's head while a demonstration runs: tack and stop. */
export function SimulationTools() {
  const t = useText();
  const scenario = useSimulatedSignalK((s) => s.scenario);
  if (!scenario) return null;
  return (
    <>
      {scenario.canTack && (
        <Tooltip content={t(simulations.tackTooltip)}>
          <Button size="compact-sm" mr={4} onClick={() => dispatchEvent(new Event(SIM_TACK_EVENT))}>
            {t(simulations.tack)}
          </Button>
        </Tooltip>
      )}
      <Button size="compact-sm" onClick={stopScenario}>
        {t(simulations.stopAll)}
      </Button>
    </>
  );
}
