import { Button } from '@mantine/core';
import { ChevronDown, ChevronUp, FlaskConical, Play, Square } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { useChartRoom } from '../../core/kit/floating';
import { IconButton } from '../../core/kit/IconButton';
import { Row } from '../../core/kit/lists';
import { Panel } from '../../core/kit/Panel';
import { Chip, Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useInEarnest, watchInEarnest } from '../../core/session/inEarnest';
import { stopScenario } from './beforeScenario';
import styles from './SimulationPanel.module.css';
import { SIM_TACK_EVENT } from './simulate';
import { SIMULATION_SCENARIOS, type SimulationScenario } from './simulationScenarios';
import { startScenario } from './startScenario';
import { sim } from './texts';
import { useSimulatedSignalK } from './useSimulatedSignalK';
import { toggleSimulationPanel } from './useSimulationPanel';

/** At the left of the chart's buttons, below the panel that opens this one. */
const PLACE = { x: -124, y: 84 };

const ROOMY = { width: 700, height: 600 };

/** What can be tried without a boat. */
export function SimulationPanel() {
  const t = useText();
  const activeScenario = useSimulatedSignalK((s) => s.scenario);
  const inEarnest = useInEarnest(watchInEarnest);
  const [unfolded, setUnfolded] = useState<string | null>(null);
  const isSmall = useChartRoom(
    ({ room }) => room !== null && (room.clientWidth < ROOMY.width || room.clientHeight < ROOMY.height),
  );
  // On a small chart it would cover what it starts.
  const makesRoom = activeScenario !== null && isSmall;
  return (
    <Panel
      key={makesRoom ? activeScenario.id : ''}
      title={t(sim.title)}
      icon={FlaskConical}
      width={280}
      startsFolded={makesRoom}
      at={PLACE}
      onClose={toggleSimulationPanel}
      note={
        activeScenario && (
          <>
            {activeScenario.canTack && makesRoom && <TackButton />}
            <Button size="xs" onClick={stopScenario}>
              {t(sim.stopAll)}
            </Button>
          </>
        )
      }
    >
      <p className={styles.hint}>{t(sim.hint)}</p>
      {inEarnest && <Notice signal="warn">{t(sim.inEarnest, { what: t(inEarnest) })}</Notice>}
      {SIMULATION_SCENARIOS.map((scenario) => {
        const runs = scenario.id === activeScenario?.id;
        const open = scenario.id === unfolded;
        return (
          <div key={scenario.id}>
            <Row
              chosen={runs}
              actions={
                <>
                  {runs && scenario.canTack && !makesRoom && <TackButton />}
                  <IconButton
                    size={32}
                    icon={runs ? Square : Play}
                    label={t(runs ? sim.stop : sim.start)}
                    disabled={inEarnest !== null}
                    onClick={() => (runs ? stopScenario() : startScenario(scenario))}
                  />
                </>
              }
            >
              <button
                type="button"
                className={styles.name}
                aria-expanded={open}
                onClick={() => setUnfolded(open ? null : scenario.id)}
              >
                {open ? <ChevronUp size={16} aria-hidden /> : <ChevronDown size={16} aria-hidden />}
                {t(scenario.label)}
              </button>
            </Row>
            {open && <Details scenario={scenario} />}
          </div>
        );
      })}
    </Panel>
  );
}

function TackButton() {
  const t = useText();
  return (
    <Tooltip content={t(sim.tackTooltip)}>
      <Button size="xs" onClick={() => dispatchEvent(new Event(SIM_TACK_EVENT))}>
        {t(sim.tack)}
      </Button>
    </Tooltip>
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
        {t(sim.atStart)} TWS: {signalK.tws} kts · TWD: {signalK.twd}° · SOG: {signalK.sog} kts
      </p>
    </div>
  );
}
