/*
 * Chooses between the real autopilot and a simulated one, and feeds both into the same panel. The
 * simulated one keeps its settings and a clock locally, while the ordered heading lives in the
 * store of the simulated boat. A command changes one or both, the movement is derived from boat
 * and mode, and the reported state from clock, settings and movement.
 */
import { useEffect, useMemo, useState } from 'react';
import {
  orderedHeading,
  SIMULATED_PYPILOT_SETTINGS,
  simulatedMovement,
  simulatedPypilotState,
} from '../simulation/simulatedPypilot';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { PypilotPanel } from './PypilotPanel';
import { type PypilotCommands, pypilotCommands } from './pypilotState';
import { usePypilot } from './usePypilot';

/**
 * The card of the pypilot (an open-source autopilot) on board, if there is one. During a demonstration, that of a simulated
 * pypilot.
 */
export function PypilotInstrument({ simulated }: { simulated: boolean }) {
  return simulated ? <SimulatedPypilot /> : <PypilotOnBoard />;
}

function PypilotOnBoard() {
  // The result of the hook holds both the state and the commands, so it is also passed as the
  // command object. Nothing is rendered while no pypilot is configured.
  const pilot = usePypilot();
  return (
    pilot.configured && (
      <PypilotPanel
        data={pilot.data}
        status={pilot.status}
        configured
        lastCommand={pilot.lastCommand}
        unconfirmed={pilot.unconfirmed}
        commands={pilot}
      />
    )
  );
}

/** A simulated pypilot, which steers the simulated boat. Its reports and settings exist only in this view. */
function SimulatedPypilot() {
  const [tick, setTick] = useState(0);
  const [settings, setSettings] = useState(SIMULATED_PYPILOT_SETTINGS);
  // Advances the clock once a second, which makes the memoized state below be computed anew even
  // when no setting changes. The cleanup stops the timer on unmounting.
  useEffect(() => {
    const timer = setInterval(() => setTick((count) => count + 1), 1000);
    return () => clearInterval(timer);
  }, []);
  const boat = useSimulatedSignalK();
  const movement = useMemo(() => simulatedMovement(boat, settings.mode), [boat, settings.mode]);
  const data = useMemo(() => simulatedPypilotState(tick, settings, movement), [tick, settings, movement]);

  const change = (part: Partial<typeof settings>) => setSettings((current) => ({ ...current, ...part }));
  const { headingCommand } = movement;
  // Converts a command in terms of the current mode into the heading the simulated boat is to
  // follow. Null withdraws the order.
  const steer = (command: number | null) =>
    useSimulatedSignalK.setState({
      orderedHeading: command === null ? null : orderedHeading(boat, settings.mode, command),
    });
  const commands: PypilotCommands = {
    ...pypilotCommands(() => {}), // commands that aren't replaced below have no effect
    // Orders the command that currently applies, so that switching on starts from there and not
    // from an older order.
    enable() {
      change({ enabled: true });
      steer(headingCommand);
    },
    disable() {
      change({ enabled: false });
      steer(null);
    },
    setMode: (mode) => change({ mode }),
    setHeading: steer,
    // With a command of 100 and a tack angle of 90, port orders 10 and starboard 190. Without a
    // direction the sign is flipped, so a wind angle of -40 becomes 40.
    tack(direction) {
      if (headingCommand === null) return;
      const turn = direction === 'port' ? -settings.tackAngle : settings.tackAngle;
      steer(direction ? headingCommand + turn : -headingCommand);
    },
    setTackAngle: (tackAngle) => change({ tackAngle }),
    setPilot: (pilot) => change({ pilot }),
    setGain: (pilot, gain, value) =>
      setSettings((current) => {
        // Copies the gains and the one profile instead of changing them in place, so that React
        // and the memo above notice the change.
        const profile = current.gains[pilot as keyof typeof current.gains];
        return { ...current, gains: { ...current.gains, [pilot]: { ...profile, [gain]: value } } };
      }),
  };
  return (
    <PypilotPanel
      data={data}
      status="connected"
      configured
      simulated
      lastCommand={null}
      commands={commands}
    />
  );
}
