import * as v from 'valibot';
import { TextError } from '../../core/i18n/textError';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { vhfDsc } from '../texts';

/** What is used of the browser's interface to serial ports. */
export interface SerialPort {
  readonly readable: ReadableStream<Uint8Array> | null;
  readonly writable: WritableStream<Uint8Array> | null;
  open(options: { baudRate: number }): Promise<void>;
  close(): Promise<void>;
  getInfo(): PortName;
  /** Takes back that the page may open it. Older browsers can't. */
  forget?(): Promise<void>;
  addEventListener(event: 'disconnect', listener: () => void): void;
}
interface Serial {
  getPorts(): Promise<SerialPort[]>;
  requestPort(): Promise<SerialPort>;
  addEventListener?(event: 'connect', listener: () => void): void;
  removeEventListener?(event: 'connect', listener: () => void): void;
}

const usb = v.optional(v.number());
/** How a port is known again: by its adapter. One that is built in has no numbers. */
export const PortName = v.object({ usbVendorId: usb, usbProductId: usb });
export type PortName = v.InferOutput<typeof PortName>;

const serial = () => (globalThis.navigator as { serial?: Serial } | undefined)?.serial;

export const isSerialAvailable = () => serial() !== undefined;

const isSame = (one: PortName, other: PortName) =>
  one.usbVendorId === other.usbVendorId && one.usbProductId === other.usbProductId;

/**
 * Two equal adapters look the same to a page. While the program runs it knows each port as an object; after a restart, or
 * once both were pulled out, nothing tells them apart. So that no distress call goes to the NAVTEX receiver, its port is
 * noted for as long as the browser may still give it.
 */
const receiverNoted = storedValue(
  transientKey('brivanta-navtex-port'),
  v.nullable(v.object({ ...PortName.entries, isExpected: v.optional(v.boolean(), true) })),
  null,
);
let radio: SerialPort | null = null;
let receiver: SerialPort | null = null;

const portsLike = async (name: PortName) =>
  ((await serial()?.getPorts()) ?? []).filter((port) => isSame(port.getInfo(), name));

/** The port of the radio, which opens without a question, also while a finger is still down. */
export async function findRadio(name: PortName): Promise<SerialPort | 'unplugged' | 'doubtful'> {
  const alike = (await portsLike(name)).filter((port) => port !== receiver);
  if (radio && alike.includes(radio)) return radio;
  const noted = receiverNoted.read();
  const mayBeReceiver = !receiver && noted !== null && isSame(noted, name);
  const [only, another] = alike;
  if (!only) return 'unplugged';
  if (another || mayBeReceiver) return 'doubtful';
  radio = only;
  void ownsPorts();
  return only;
}

const PORTS_LOCK = 'brivanta-serial-ports';

/** Whether this window is the one that looks after the ports; it stays so until it closes. */
let isOwner: Promise<boolean> | null = null;
async function ownsPorts(): Promise<boolean> {
  const locks = globalThis.navigator?.locks;
  if (!locks) return true;
  isOwner ??= new Promise((resolve) => {
    void locks.request(PORTS_LOCK, { ifAvailable: true }, (lock) => {
      resolve(lock !== null);
      return lock && new Promise(() => {});
    });
  });
  const owns = await isOwner;
  if (!owns) isOwner = null; // the other window may have closed by the next time
  return owns;
}

/** Forgets all ports that may be the radio's, where nobody can tell which is. Returns whether that was so. */
export async function forgetDoubtful(name: PortName): Promise<boolean> {
  if ((await findRadio(name)) !== 'doubtful') return false;
  // A second window knows the ports less well than the first, which would lose them too.
  if (!(await ownsPorts())) return false;
  for (const port of await portsLike(name)) if (port !== receiver) await port.forget?.();
  const noted = receiverNoted.read();
  if (!receiver && noted && isSame(noted, name)) receiverNoted.write(null);
  return true;
}

/** Subscribes to ports being plugged in. Returns the unsubscribe function. */
export function whenPluggedIn(listener: () => void): () => void {
  serial()?.addEventListener?.('connect', listener);
  return () => serial()?.removeEventListener?.('connect', listener);
}

function ask(): Promise<SerialPort> {
  const ports = serial();
  if (!ports) throw new TextError(vhfDsc.notSupported);
  return ports.requestPort();
}

/** The sailor's choice in the browser's own list, which only opens right after a press. Earlier choices are forgotten. */
export async function chooseRadio(): Promise<SerialPort> {
  const chosen = await ask();
  if (chosen === receiver) throw new TextError(vhfDsc.isReceiver);
  const ports = (await serial()?.getPorts()) ?? [];
  for (const port of ports) if (port !== chosen && port !== receiver) await port.forget?.();
  radio = chosen;
  void ownsPorts();
  return chosen;
}

/** The sailor's choice for the NAVTEX receiver; null when it is the radio's port. */
export async function chooseReceiver(radioName: PortName | null): Promise<SerialPort | null> {
  if (radioName) await findRadio(radioName); // known as an object from now on
  const chosen = await ask();
  if (chosen === radio) return null;
  takeReceiver(chosen);
  return chosen;
}

function takeReceiver(port: SerialPort) {
  receiver = port;
  void ownsPorts();
  receiverNoted.write({ ...port.getInfo(), isExpected: true });
}

/** The receiver's port of before, after a restart or once it is plugged in again; null when it isn't sure which that is. */
export async function findReceiver(): Promise<SerialPort | null> {
  const noted = receiverNoted.read();
  if (!noted || receiver) return null;
  const [only, another] = (await portsLike(noted)).filter((port) => port !== radio);
  if (!only || another) return null;
  takeReceiver(only);
  return only;
}

export const isReceiverExpected = () => receiverNoted.read()?.isExpected ?? false;

/** It was pulled out, and may come back. */
export function loseReceiver() {
  receiver = null;
}

/** The sailor has no more use for it. One that is pulled out, or that an older browser still gives, stays noted, not expected. */
export async function forgetReceiver(): Promise<void> {
  const port = receiver;
  receiver = null;
  const noted = receiverNoted.read();
  const isForgotten = port?.forget !== undefined;
  await port?.forget?.();
  receiverNoted.write(isForgotten ? null : noted && { ...noted, isExpected: false });
}
