import { ChevronDown, ChevronUp, Play, Square } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { useChartRoom } from '../../core/kit/chartRoom';
import { IconButton } from '../../core/kit/IconButton';
import { Row } from '../../core/kit/lists';
import { Chip, Notice } from '../../core/kit/signals';
import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { foldPanel } from '../../core/session/chartPanels';
import { stopScenario } from './beforeScenario';
import styles from './SimulationPanel.module.css';
import { SIMULATION_SCENARIOS, type SimulationScenario } from './simulationScenarios';
import { simulations } from './simulationTexts';
import { startScenario } from './startScenario';
import { useSimulatedSignalK } from './useSimulatedSignalK';

/** Minimum chart size at which the panel stays unfolded when a demonstration starts. It would cover too much of a smaller chart. */
const LARGE_CHART = { width: 700, height: 600 };

/** The panel "Simulations": the list of demonstrations, which can be tried without a boat. */
export function SimulationPanel() {
  const t = useText();
  const activeScenario = useSimulatedSignalK((s) => s.scenario);
  /** Name of a watch over the real boat, such as the anchor alarm. While one is on, no demonstration can be started. */
  const activeWatch = useActiveWatches(firstActiveWatch);
  const [unfolded, setUnfolded] = useState<string | null>(null);
  const start = (scenario: SimulationScenario) => {
    startScenario(scenario);
    const { clientWidth = 0, clientHeight = 0 } = useChartRoom.getState().room ?? {};
    if (clientWidth < LARGE_CHART.width || clientHeight < LARGE_CHART.height) foldPanel('simulations');
  };
  return (
    <>
      <p className={styles.hint}>{t(simulations.hint)}</p>
      {activeWatch && (
        <Notice signal="warn">{t(simulations.blockedByWatch, { what: t(activeWatch) })}</Notice>
      )}
      {SIMULATION_SCENARIOS.map((scenario) => {
        const isRunning = scenario.id === activeScenario?.id;
        const isOpen = scenario.id === unfolded;
        return (
          <div key={scenario.id}>
            <Row
              chosen={isRunning}
              actions={
                <IconButton
                  size={32}
                  icon={isRunning ? Square : Play}
                  label={t(isRunning ? simulations.stop : simulations.start)}
                  disabled={activeWatch !== null}
                  onClick={() => (isRunning ? stopScenario() : start(scenario))}
                />
              }
            >
              <button
                type="button"
                className={styles.name}
                aria-expanded={isOpen}
                onClick={() => setUnfolded(isOpen ? null : scenario.id)}
              >
                {isOpen ? <ChevronUp size={16} aria-hidden /> : <ChevronDown size={16} aria-hidden />}
                {t(scenario.label)}
              </button>
            </Row>
            {isOpen && <Details scenario={scenario} />}
          </div>
        );
      })}
    </>
  );
}

function Details({ scenario: { description, overlays, signalK } }: { scenario: SimulationScenario }) {
  const t = useText();
  return (
    <div className={styles.details}>
      <p>{t(description)}</p>
      {overlays.map((key) => (
        <Chip key={key}>{key.replace(/^show/, '')}</Chip>
      ))}
      <p>
        {t(simulations.atStart)} TWS: {signalK.tws} kts · TWD: {signalK.twd}° · SOG: {signalK.sog} kts
      </p>
    </div>
  );
}
