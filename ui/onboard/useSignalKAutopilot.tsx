import { useCallback, useMemo, useRef, useState } from 'react';
import type { LatLng } from '../../common/sphere';
import {
  type AutopilotMode,
  routePoint,
  setSignalKAutopilotState,
  setSignalKHeadingTrue,
  setSignalKWindAngle,
  signalKSendRoute,
} from './signalKAutopilot';
import { failed, type SignalKPutResult } from './signalKPut';

export type RouteToSend = readonly (LatLng & { name?: string })[];

/** Each command is sent once, and answers what became of it. */
export interface AutopilotCommands {
  engageAutopilot(mode: 'auto' | 'wind'): Promise<SignalKPutResult>;
  disengageAutopilot(): Promise<SignalKPutResult>;
  /** Degrees true. */
  setHeading(degrees: number): Promise<SignalKPutResult>;
  /** Degrees from the bow, to port negative. */
  setWindAngle(degrees: number): Promise<SignalKPutResult>;
  sendRoute(waypoints: RouteToSend): Promise<SignalKPutResult>;
}

/** The autopilot and the course of the server whose commands go to this address; null while there is none. */
export function useSignalKAutopilot(httpUrl: string | null) {
  const [pending, setPending] = useState(false);
  const [lastResult, setLastResult] = useState<SignalKPutResult | null>(null);
  const busy = useRef(false);
  const command = useCallback(
    async (send: (url: string) => Promise<SignalKPutResult>) => {
      if (busy.current) return failed('Another command is under way');
      busy.current = true;
      setPending(true);
      const result = httpUrl === null ? failed('Not connected') : await send(httpUrl);
      busy.current = false;
      setPending(false);
      setLastResult(result);
      return result;
    },
    [httpUrl],
  );
  const commands = useMemo((): AutopilotCommands => {
    const setState = (mode: AutopilotMode) => command((url) => setSignalKAutopilotState(url, mode));
    return {
      engageAutopilot: setState,
      disengageAutopilot: () => setState('standby'),
      setHeading: (degrees) => command((url) => setSignalKHeadingTrue(url, degrees)),
      setWindAngle: (degrees) => command((url) => setSignalKWindAngle(url, degrees)),
      sendRoute: (waypoints) => command((url) => signalKSendRoute(url, waypoints.map(routePoint))),
    };
  }, [command]);
  return { available: httpUrl !== null, pending, lastResult, commands };
}
