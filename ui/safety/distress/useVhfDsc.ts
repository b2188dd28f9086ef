import * as v from 'valibot';
import { create } from 'zustand';
import { formatReadingAge } from '../../core/i18n/durations';
import { errorMessage } from '../../core/i18n/textError';
import type { Text, Values } from '../../core/i18n/texts';
import { pause } from '../../core/net/pause';
import { type BoatPosition, positionNow, useBoat } from '../../core/session/useBoat';
import { chooseTab, isSidebarBelow, showTab } from '../../core/session/useSidebar';
import { reportProblem, useProblems } from '../../core/store/problems';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue } from '../../core/store/storedValue';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { QUICK_MS } from '../../onboard/signalk/readingAge';
import { formatAccuracy } from '../formats';
import { vhfDsc } from '../texts';
import { buildGprmcSentence, type DscNature, distressSentences, isValidMmsi } from './distressSentences';
import { placeToCall } from './placeToCall';
import { connectSerialPort, disconnectSerialPort, followSerialLink, writeSerialText } from './serialLink';
import {
  chooseRadio,
  findRadio,
  forgetDoubtful,
  isSerialAvailable,
  PortName,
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
const stored = storedValue(KEY, VhfDscConfig, v.parse(VhfDscConfig, {}));

export interface DscMessage {
  text: Text;
  values?: Values;
}

interface VhfDsc {
  config: VhfDscConfig;
  /** The port is open. Nobody knows whether the radio listens. */
  connected: boolean;
  status: 'idle' | 'connecting' | 'sending' | 'ok' | 'error';
  message: DscMessage | null;
  /** How much of the hold is done, from 0 to 1; null while nobody holds the button. */
  hold: number | null;
  /** The button was just let go too early. */
  isBrokenOff: boolean;
  /** The button was pressed while there was an obstacle: no call was made. */
  isRefused: boolean;
  /** What the last call wrote. */
  written: readonly string[];
}

/** The distress call to a radio on a cable. The panel and the button over the chart show the same one. */
export const useVhfDsc = create<VhfDsc>()(() => ({
  config: stored.read(),
  connected: false,
  status: 'idle',
  message: null,
  hold: null,
  isBrokenOff: false,
  isRefused: false,
  written: [],
}));

const set = useVhfDsc.setState;

followSerialLink((connected) => set({ connected }));

/**
 * Follows the radio's settings in other windows, and asks for its port as soon as that can't be told from another any more:
 * in distress it would be too late. Returns the unsubscribe function.
 */
export function openVhfDsc(): () => void {
  const ends = [
    followOtherWindows(KEY, () => set({ config: stored.read() })),
    whenPluggedIn(() => void settleRadio()),
  ];
  void settleRadio();
  return () => {
    for (const end of ends) end();
  };
}

const ASKS_FOR_PORT = 'radio-port';

/** Resolves once the radio's port is known, or was asked for. */
export async function settleRadio(): Promise<void> {
  const { port } = useVhfDsc.getState().config;
  if (!port || !(await forgetDoubtful(port))) return;
  updateConfig({ port: null });
  reportProblem({
    id: ASKS_FOR_PORT,
    text: vhfDsc.portInDoubt,
    action: { label: vhfDsc.chooseRadioPort, run: () => void chooseAnotherPort() },
  });
}

export function updateConfig(changed: Partial<VhfDscConfig>): void {
  const config = { ...useVhfDsc.getState().config, ...changed };
  set({ config });
  stored.write(config);
}

/** Why no call can be made now; null when one can. */
export function obstacle(
  { mmsi, port }: VhfDscConfig,
  hasPosition: boolean,
  isSimulated: boolean,
): Text | null {
  if (isSimulated) return vhfDsc.demonstration;
  if (!isSerialAvailable()) return vhfDsc.notSupported;
  if (!isValidMmsi(mmsi)) return vhfDsc.invalidMmsi;
  if (!port) return vhfDsc.noPort;
  return hasPosition ? null : vhfDsc.noPosition;
}

/** The text goes on after the reason, which may end as a sentence. */
function failed(text: Text, error?: unknown) {
  const told = errorMessage(error);
  const reason = typeof told === 'string' ? told.replace(/\.$/, '') : told;
  set({ status: 'error', message: { text, values: { reason } } });
}

/** Opens the radio's port. Only a press may ask which one that is. */
async function connect(mayAsk: boolean): Promise<boolean> {
  const { port: name, baudRate } = useVhfDsc.getState().config;
  set({ status: 'connecting', message: null });
  try {
    // Of two that look the same neither is taken: a call to the wrong one would read as written.
    const known = name ? await findRadio(name) : 'unplugged';
    const port = typeof known === 'object' ? known : mayAsk && (await chooseRadio());
    if (port) {
      updateConfig({ port: await connectSerialPort(port, baudRate || 4800) });
      useProblems.getState().putAway(ASKS_FOR_PORT);
    } else failed(known === 'doubtful' ? vhfDsc.twoPorts : name ? vhfDsc.unplugged : vhfDsc.noPort);
    return Boolean(port);
  } catch (error) {
    failed(vhfDsc.connectFailed, error);
    return false;
  }
}

export const openPort = async () => (await connect(true)) && set({ status: 'idle' });

/** For another radio, or another cable. */
export async function chooseAnotherPort(): Promise<void> {
  updateConfig({ port: null });
  await openPort();
}

export const putRefusalAway = () => set({ isRefused: false });

export async function closePort(): Promise<void> {
  await disconnectSerialPort();
  set({ status: 'idle', message: null });
}

/** Writes the position alone, which calls nobody: a radio that listens shows it. */
export async function testPort(): Promise<void> {
  const position = positionNow(useBoat.getState(), Date.now());
  if (!position || useBoat.getState().isSimulated) return;
  try {
    await writeSerialText(buildGprmcSentence(position));
    set({ status: 'idle', message: { text: vhfDsc.tested } });
  } catch (error) {
    failed(vhfDsc.writeFailed, error);
  }
}

const DSC_HOLD_MS = 3000;
const STEP_MS = 50;
/** On a busy computer the program hears late that the button was let go. */
const HEARD_WITHIN_MS = 200;
const BROKEN_OFF_MS = 6000;

let held: { since: number; timer: ReturnType<typeof setTimeout> } | null = null;
let saysBrokenOff: ReturnType<typeof setTimeout> | undefined;

/**
 * The call is made once the button has been held for three seconds. While there is an obstacle none begins, and that is
 * told at once: whoever holds the button would believe that he has called. The times are those of the press itself, by the page's clock. What the last call said stays meanwhile: nothing moves under
 * the finger.
 */
export function startHold(nature: DscNature, since = performance.now()): void {
  const { config, status } = useVhfDsc.getState();
  if (status === 'sending' || status === 'connecting') return;
  const position = placeToCall(useBoat.getState(), useReckoning.getState().reckoned, Date.now());
  const isRefused = obstacle(config, position !== null, useBoat.getState().isSimulated) !== null;
  set({ isRefused });
  if (isRefused) showOutcome();
  if (!position || isRefused) return;
  if (held) clearTimeout(held.timer);
  const go = () => {
    held = null;
    set({ hold: null });
    void sendDscDistress(nature, position);
  };
  const step = () => {
    const hold = Math.min(1, (performance.now() - since) / DSC_HOLD_MS);
    set({ hold });
    held = { since, timer: hold < 1 ? setTimeout(step, STEP_MS) : setTimeout(go, HEARD_WITHIN_MS) };
  };
  clearTimeout(saysBrokenOff);
  set({ isBrokenOff: false });
  step();
}

/** Whoever has held it long enough has called, also when the finger goes up before the call is made. */
export function endHold(at = performance.now()): void {
  if (!held || at - held.since >= DSC_HOLD_MS) return;
  clearTimeout(held.timer);
  held = null;
  set({ hold: null, isBrokenOff: true });
  saysBrokenOff = setTimeout(() => set({ isBrokenOff: false }), BROKEN_OFF_MS);
}

/** What became of the call, and what to do besides. In a small window that stands beside the button alone. */
const showOutcome = () => (isSidebarBelow() ? chooseTab : showTab)('safety/distress');

const PASSES = 3;
const PAUSE_MS = 250;

async function sendDscDistress(nature: DscNature, position: BoatPosition) {
  showOutcome();
  if (!useVhfDsc.getState().connected && !(await connect(false))) return;
  const sentences = distressSentences(useVhfDsc.getState().config, nature, position);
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
    // From its second sentence on the radio may have called.
    const isCalled = useVhfDsc.getState().written.length > 1;
    failed(isCalled ? vhfDsc.partlyWritten : vhfDsc.writeFailed, error);
  }
}

function writtenMessage({ accuracyM }: BoatPosition, ageMs: number): DscMessage {
  const accuracy = formatAccuracy(accuracyM);
  const values = { age: formatReadingAge(Math.max(0, ageMs)), accuracy };
  if (accuracy) return { text: vhfDsc.writtenRoughly, values };
  return { text: ageMs > QUICK_MS ? vhfDsc.writtenOld : vhfDsc.written, values };
}
