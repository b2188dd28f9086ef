import * as v from 'valibot';
import { create } from 'zustand';
import { formatReadingAge } from '../../core/i18n/durations';
import { errorMessage } from '../../core/i18n/textError';
import type { Text, Values } from '../../core/i18n/texts';
import { pause } from '../../core/net/pause';
import { type BoatPosition, positionNow, useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { chooseTab, isSidebarBelow, showTab } from '../../core/session/useSidebar';
import { readSetting } from '../../core/settings/settings';
import { reportProblem, useProblems } from '../../core/store/problems';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue } from '../../core/store/storedValue';
import { loadOfficialLogVessel, OWN_MMSI_KEY } from '../../onboard/ship/vesselInfo';
import { STEERING_MAX_AGE_MS } from '../../onboard/signalk/readingAge';
import { formatAccuracy } from '../formats';
import { vhfDsc } from '../texts';
import {
  buildGprmcSentence,
  type CallingShip,
  type DscNature,
  distressSentences,
  isValidMmsi,
} from './distressSentences';
import { positionForCall } from './positionForCall';
import { connectSerialPort, disconnectSerialPort, writeSerialText } from './serialLink';
import {
  chooseRadio,
  findRadio,
  isSerialAvailable,
  PortName,
  revokeAmbiguous,
  whenPluggedIn,
} from './serialPorts';

export const BAUD_RATES = [4800, 9600, 38_400];

const VhfDscConfig = v.object({
  mmsi: v.optional(v.fallback(v.string(), ''), ''),
  vesselName: v.optional(v.fallback(v.string(), ''), ''),
  baudRate: v.optional(v.fallback(v.number(), 4800), 4800),
  /** The radio's port, once the sailor has chosen it. */
  port: v.optional(v.fallback(v.nullable(PortName), null), null),
});
export type VhfDscConfig = v.InferOutput<typeof VhfDscConfig>;

const KEY = 'brivanta-vhf-dsc';
const storedConfig = storedValue(KEY, VhfDscConfig, v.parse(VhfDscConfig, {}));

/** Message in the panel after a call, a test or a failure. */
export interface DscMessage {
  text: Text;
  values?: Values;
}

type Timer = ReturnType<typeof setTimeout>;

interface VhfDsc {
  config: VhfDscConfig;
  /** The port is open. Whether the radio listens can't be known. */
  connected: boolean;
  status: 'idle' | 'connecting' | 'sending' | 'ok' | 'error';
  message: DscMessage | null;
  /** Whether `status` and `message` are about a distress call, and not about a port that was opened or tested in harbour. */
  isCall: boolean;
  /** Progress of the three seconds for which a distress button must be held, from 0 to 1; null while none is held. */
  hold: number | null;
  /**
   * The current press: when it began, in monotonic milliseconds, and the timer that updates `hold` or makes the call.
   */
  press: { sinceMs: number; timer: Timer } | null;
  /** The button was just released too early. Shown for a moment. */
  isReleasedEarly: boolean;
  /** Resets `isReleasedEarly`. */
  releasedEarlyTimer: Timer | undefined;
  /** The button was pressed while no call could be made. */
  isRefused: boolean;
  /** The sentences that the last call has written to the radio. */
  written: readonly string[];
}

/** Distress calls to a VHF radio on a serial port, made with the button in the panel or the one over the chart. */
export const useVhfDsc = create<VhfDsc>()(() => ({
  config: storedConfig.read(),
  connected: false,
  status: 'idle',
  message: null,
  isCall: false,
  hold: null,
  press: null,
  isReleasedEarly: false,
  releasedEarlyTimer: undefined,
  isRefused: false,
  written: [],
}));

const set = useVhfDsc.setState;

/**
 * Follows changes that other windows make to the settings. Also asks the sailor to choose the radio's port as soon as
 * it can't be identified any more, because in distress it would be too late. Returns the unsubscribe function.
 */
export function openVhfDsc(): () => void {
  const unsubscribers = [
    followOtherWindows(KEY, () => set({ config: storedConfig.read() })),
    whenPluggedIn(() => void checkRadioPort()),
  ];
  void checkRadioPort();
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe();
  };
}

const PORT_PROBLEM_ID = 'radio-port';

/** Checks whether the radio's port can still be identified, and otherwise asks the sailor to choose it again. */
export async function checkRadioPort(): Promise<void> {
  const { port } = useVhfDsc.getState().config;
  if (!port || !(await revokeAmbiguous(port))) return;
  updateConfig({ port: null });
  reportProblem({
    id: PORT_PROBLEM_ID,
    text: vhfDsc.portInDoubt,
    action: { label: vhfDsc.chooseRadioPort, run: () => void chooseAnotherPort() },
  });
}

export function updateConfig(changed: Partial<VhfDscConfig>): void {
  const config = { ...useVhfDsc.getState().config, ...changed };
  set({ config });
  storedConfig.write(config);
}

/** Maximum length of a ship's name in a call. */
export const NAME_LENGTH = 20;

/**
 * The ship as a call names it: with the MMSI and name from the panel. Where these are empty, the MMSI is that of the settings, if
 * it is the only one there, and the name that of the official logbook.
 */
export function callingShip({ mmsi, vesselName }: VhfDscConfig): CallingShip {
  const [ownMmsi = '', ...others] = readSetting(OWN_MMSI_KEY, '').match(/\d+/g) ?? [];
  const isSure = isValidMmsi(ownMmsi) && others.length === 0;
  return {
    mmsi: mmsi || (isSure ? ownMmsi : ''),
    vesselName: vesselName || loadOfficialLogVessel().name.slice(0, NAME_LENGTH),
  };
}

/** Why no call can be made now; null when one can. */
export function noCallReason(config: VhfDscConfig, hasPosition: boolean, isSimulated: boolean): Text | null {
  if (isSimulated) return vhfDsc.demonstration;
  if (!isSerialAvailable()) return vhfDsc.notSupported;
  if (!isValidMmsi(callingShip(config).mmsi)) return vhfDsc.invalidMmsi;
  if (!config.port) return vhfDsc.noPort;
  return hasPosition ? null : vhfDsc.noPosition;
}

/**
 * Shows a failure. `text` contains the error's message in the middle of a sentence, so the message's full stop is
 * removed.
 */
function reportFailure(text: Text, error?: unknown) {
  const cause = errorMessage(error);
  const reason = typeof cause === 'string' ? cause.replace(/\.$/, '') : cause;
  set({ status: 'error', message: { text, values: { reason } } });
}

/** Why the radio's port can't be opened without asking the sailor. */
function missingPortText(isAmbiguous: boolean, wasChosen: boolean): Text {
  if (isAmbiguous) return vhfDsc.twoPorts;
  return wasChosen ? vhfDsc.unplugged : vhfDsc.noPort;
}

/**
 * Opens the radio's port, and returns whether that worked. With `mayAsk` the sailor can choose the port if it isn't
 * known, which browsers allow only right after a press.
 */
async function connect(mayAsk: boolean): Promise<boolean> {
  const { port: name, baudRate } = useVhfDsc.getState().config;
  set({ status: 'connecting', message: null });
  try {
    // If two ports could be the radio's, none is used: a call to the wrong one would be reported as written.
    const knownRadio = name ? await findRadio(name) : 'unplugged';
    const port = typeof knownRadio === 'object' ? knownRadio : mayAsk && (await chooseRadio());
    if (port) {
      const portName = await connectSerialPort(port, baudRate || 4800, () => set({ connected: false }));
      set({ connected: true });
      updateConfig({ port: portName });
      useProblems.getState().putAway(PORT_PROBLEM_ID);
    } else reportFailure(missingPortText(knownRadio === 'ambiguous', name !== null));
    return Boolean(port);
  } catch (error) {
    reportFailure(vhfDsc.connectFailed, error);
    return false;
  }
}

export async function openPort(): Promise<void> {
  set({ isCall: false });
  if (await connect(true)) set({ status: 'idle' });
}

/** Lets the sailor choose another port, for another radio or cable. */
export async function chooseAnotherPort(): Promise<void> {
  updateConfig({ port: null });
  await openPort();
}

export const dismissRefusal = () => set({ isRefused: false });

export async function closePort(): Promise<void> {
  await disconnectSerialPort();
  set({ status: 'idle', message: null, isCall: false });
}

/** Tests the connection: sends only the position, which triggers no call. The radio shows it on its display. */
export async function testPort(): Promise<void> {
  const position = positionNow(useBoat.getState(), Date.now());
  if (!position || useBoat.getState().isSimulated) return;
  set({ isCall: false });
  try {
    await writeSerialText(buildGprmcSentence(position));
    set({ status: 'idle', message: { text: vhfDsc.tested } });
  } catch (error) {
    reportFailure(vhfDsc.writeFailed, error);
  }
}

const DSC_HOLD_MS = 3000;
const STEP_MS = 50;
/** Extra wait before the call is made: a busy computer may report the release of the button late. */
const RELEASE_DELAY_MS = 200;
const RELEASED_EARLY_MS = 6000;

/**
 * Handles the press of a distress button: after three seconds the call is made. If none can be made, the reason is
 * shown at once. `sinceMs` is the event's timestamp, because a busy computer may handle the event late. The last call's
 * message stays visible during the press, so that nothing moves under the finger.
 */
export function startHold(nature: DscNature, sinceMs = performance.now()): void {
  const { config, status, press, releasedEarlyTimer } = useVhfDsc.getState();
  if (status === 'sending' || status === 'connecting') return;
  const position = positionForCall(useBoat.getState(), useReckoning.getState().reckoned, Date.now());
  const isRefused = noCallReason(config, position !== null, useBoat.getState().isSimulated) !== null;
  set({ isRefused });
  if (isRefused) showOutcome();
  if (!position || isRefused) return;
  if (press) clearTimeout(press.timer);
  const call = () => {
    set({ hold: null, press: null });
    void sendDscDistress(nature, position);
  };
  const step = () => {
    const hold = Math.min(1, (performance.now() - sinceMs) / DSC_HOLD_MS);
    const timer = hold < 1 ? setTimeout(step, STEP_MS) : setTimeout(call, RELEASE_DELAY_MS);
    set({ hold, press: { sinceMs, timer } });
  };
  clearTimeout(releasedEarlyTimer);
  set({ isReleasedEarly: false });
  step();
}

/**
 * Handles the release of the button. A release after three seconds has no effect: the call is made. An earlier one removes the last
 * call's message, which would seem to be about this press.
 */
export function endHold(atMs = performance.now()): void {
  const { press } = useVhfDsc.getState();
  if (!press || atMs - press.sinceMs >= DSC_HOLD_MS) return;
  clearTimeout(press.timer);
  const releasedEarlyTimer = setTimeout(() => set({ isReleasedEarly: false }), RELEASED_EARLY_MS);
  set({ hold: null, press: null, isReleasedEarly: true, releasedEarlyTimer });
  set({ status: 'idle', message: null, isCall: false });
}

/**
 * Opens the distress panel, which shows the call's outcome. In a small window a closed sidebar stays closed, because it
 * would take half of the chart: the outcome also appears beside the button.
 */
function showOutcome() {
  if (isSidebarBelow()) chooseTab('safety/distress');
  else showTab('safety/distress');
}

const PASSES = 3;
const PAUSE_MS = 250;

/** Writes the call to the radio three times. */
async function sendDscDistress(nature: DscNature, position: BoatPosition) {
  showOutcome();
  set({ isCall: true });
  if (!useVhfDsc.getState().connected && !(await connect(false))) return;
  const sentences = distressSentences(callingShip(useVhfDsc.getState().config), nature, position);
  set({ status: 'sending', message: null, written: [] });
  try {
    for (let pass = 0; pass < PASSES; pass++) {
      for (const sentence of sentences) {
        await writeSerialText(sentence);
        set(({ written }) => ({ written: [...written, sentence] }));
      }
      await pause(PAUSE_MS, undefined);
    }
    set({ status: 'ok', message: writtenMessage(position, Date.now() - position.at) });
  } catch (error) {
    // The first sentence has only the position. From the second on the radio may have made the call.
    const mayHaveCalled = useVhfDsc.getState().written.length > 1;
    reportFailure(mayHaveCalled ? vhfDsc.partlyWritten : vhfDsc.writeFailed, error);
  }
}

/** The message after a call: it says if the reported position was old or inaccurate. */
function writtenMessage({ accuracyM }: BoatPosition, ageMs: number): DscMessage {
  const accuracy = formatAccuracy(accuracyM);
  const values = { age: formatReadingAge(Math.max(0, ageMs)), accuracy };
  if (accuracy) return { text: vhfDsc.writtenRoughly, values };
  return { text: ageMs > STEERING_MAX_AGE_MS ? vhfDsc.writtenOld : vhfDsc.written, values };
}
