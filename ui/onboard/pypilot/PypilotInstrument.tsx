import { useEffect, useMemo, useState } from 'react';
import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { msToKnots } from '../signalk/units';
import { SIMULATED_PYPILOT_SETTINGS, simulatedPypilotState } from '../simulation/simulatedPypilot';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { PypilotPanel } from './PypilotPanel';
import { pypilotCommands } from './pypilotState';
import { usePypilot } from './usePypilot';

/**
 * The card of the pypilot (an open-source autopilot) on board, if there is one. During a demonstration, that of a simulated
 * pypilot.
 */
export function PypilotInstrument({ simulated }: { simulated: boolean }) {
  return simulated ? <SimulatedPypilot /> : <PypilotOnBoard />;
}

function PypilotOnBoard() {
  const pilot = usePypilot();
  return (
    pilot.configured && (
      <PypilotPanel
        data={pilot.data}
        status={pilot.status}
        configured
        lastCommand={pilot.lastCommand}
        unconfirmedHeading={pilot.unconfirmedHeading}
        commands={pilot}
      />
    )
  );
}

/** A simulated pypilot, which steers the simulated boat. Its reports and settings exist only in this view. */
function SimulatedPypilot() {
  const [tick, setTick] = useState(0);
  const [settings, setSettings] = useState(SIMULATED_PYPILOT_SETTINGS);
  useEffect(() => {
    const timer = setInterval(() => setTick((count) => count + 1), 1000);
    return () => clearInterval(timer);
  }, []);
  const heading = useSimulatedSignalK(({ data }) => data?.navigation.headingTrue ?? null);
  const speed = useSimulatedSignalK(({ data }) => data?.navigation.speedOverGround ?? null);
  const headingCommand = useSimulatedSignalK((s) => s.orderedHeading ?? Math.round(s.heading) % 360);
  const commands = useMemo(() => {
    const steer = (orderedHeading: number | null) => useSimulatedSignalK.setState({ orderedHeading });
    const change = (part: Partial<typeof settings>) => setSettings((current) => ({ ...current, ...part }));
    return {
      ...pypilotCommands(() => {}), // commands that aren't replaced below have no effect
      enable: () => change({ enabled: true }),
      disable: () => {
        change({ enabled: false });
        steer(null);
      },
      setMode: (mode: string) => change({ mode }),
      setHeading: steer,
      setTackAngle: (tackAngle: number) => change({ tackAngle }),
      setPilot: (pilot: string) => change({ pilot }),
      setGain: (pilot: string, gain: string, value: number) =>
        setSettings((current) => {
          const profile = current.gains[pilot as keyof typeof current.gains];
          return { ...current, gains: { ...current.gains, [pilot]: { ...profile, [gain]: value } } };
        }),
    };
  }, []);
  const tack = (direction: 'port' | 'starboard') => {
    const turn = direction === 'port' ? -settings.tackAngle : settings.tackAngle;
    useSimulatedSignalK.setState({ orderedHeading: normalizeAngle360(headingCommand + turn) });
  };
  const data = useMemo(() => {
    return simulatedPypilotState(tick, settings, {
      heading: heading === null ? null : radToDeg(heading),
      headingCommand,
      gpsSpeed: speed === null ? null : msToKnots(speed),
    });
  }, [tick, settings, heading, headingCommand, speed]);
  return (
    <PypilotPanel
      data={data}
      status="connected"
      configured
      simulated
      lastCommand={null}
      commands={{ ...commands, tack }}
    />
  );
}
