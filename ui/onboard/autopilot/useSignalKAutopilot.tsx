import { useCallback, useMemo, useRef, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { failed, type SignalKPutResult } from '../signalk/signalKPut';
import {
  type AutopilotMode,
  routePoint,
  setSignalKAutopilotState,
  setSignalKHeadingTrue,
  setSignalKWindAngle,
  signalKSendRoute,
} from './signalKAutopilot';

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

/**
 * The autopilot and the course of the server whose commands go to this address; null while there is none. A new command
 * takes back one that is still on its way: taking the helm must not be undone by what was sent before.
 */
export function useSignalKAutopilot(httpUrl: string | null) {
  const [pending, setPending] = useState(false);
  const [lastResult, setLastResult] = useState<SignalKPutResult | null>(null);
  const newest = useRef<AbortController>(null);
  const command = useCallback(
    async (send: (url: string, overtaken: AbortSignal) => Promise<SignalKPutResult>) => {
      newest.current?.abort();
      const own = new AbortController();
      newest.current = own;
      setPending(true);
      const result = httpUrl === null ? failed('Not connected') : await send(httpUrl, own.signal);
      if (newest.current === own) {
        setPending(false);
        setLastResult(result);
      }
      return result;
    },
    [httpUrl],
  );
  const commands = useMemo((): AutopilotCommands => {
    const setState = (mode: AutopilotMode) =>
      command((url, overtaken) => setSignalKAutopilotState(url, mode, overtaken));
    return {
      engageAutopilot: setState,
      disengageAutopilot: () => setState('standby'),
      setHeading: (degrees) => command((url, overtaken) => setSignalKHeadingTrue(url, degrees, overtaken)),
      setWindAngle: (degrees) => command((url, overtaken) => setSignalKWindAngle(url, degrees, overtaken)),
      sendRoute: (waypoints) =>
        command((url, overtaken) => signalKSendRoute(url, waypoints.map(routePoint), overtaken)),
    };
  }, [command]);
  return { available: httpUrl !== null, pending, lastResult, commands };
}
