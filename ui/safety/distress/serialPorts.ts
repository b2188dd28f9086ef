import * as v from 'valibot';
import { TextError } from '../../core/i18n/textError';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { vhfDsc } from '../texts';

/** The part of the browser's Web Serial interface that is used here. */
export interface SerialPort {
  readonly readable: ReadableStream<Uint8Array> | null;
  readonly writable: WritableStream<Uint8Array> | null;
  open(options: { baudRate: number }): Promise<void>;
  close(): Promise<void>;
  getInfo(): PortName;
  /** Revokes the page's permission to open the port. Missing in older browsers. */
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
/** Identifies a port after a restart, by its USB adapter. Built-in ports have no ids, and equal adapters share theirs. */
export const PortName = v.object({ usbVendorId: usb, usbProductId: usb });
export type PortName = v.InferOutput<typeof PortName>;

const serial = () => (globalThis.navigator as { serial?: Serial } | undefined)?.serial;

export const isSerialAvailable = () => serial() !== undefined;

const isSameAdapter = (a: PortName, b: PortName) =>
  a.usbVendorId === b.usbVendorId && a.usbProductId === b.usbProductId;

/**
 * The NAVTEX receiver's port, stored for as long as the page has permission to open it. Two equal adapters can be told
 * apart only while the program runs and holds their port objects; after a restart, or once both were unplugged, a
 * distress call could go to the receiver. `isExpected`: the sailor wants the receiver to be connected again.
 */
const storedReceiver = storedValue(
  transientKey('brivanta-navtex-port'),
  v.nullable(v.object({ ...PortName.entries, isExpected: v.optional(v.boolean(), true) })),
  null,
);
/** The ports that this window has identified. There is one of each for the whole program. */
let radioPort: SerialPort | null = null;
let receiverPort: SerialPort | null = null;

const portsNamed = async (name: PortName) =>
  ((await serial()?.getPorts()) ?? []).filter((port) => isSameAdapter(port.getInfo(), name));

/**
 * Finds the radio's port among those that the page may already open, so without a question to the sailor. Returns
 * 'doubtful' when it can't be told from another port.
 */
export async function findRadio(name: PortName): Promise<SerialPort | 'unplugged' | 'doubtful'> {
  const candidates = (await portsNamed(name)).filter((port) => port !== receiverPort);
  if (radioPort && candidates.includes(radioPort)) return radioPort;
  const storedName = storedReceiver.read();
  const mayBeReceiver = !receiverPort && storedName !== null && isSameAdapter(storedName, name);
  const [only, another] = candidates;
  if (!only) return 'unplugged';
  if (another || mayBeReceiver) return 'doubtful';
  radioPort = only;
  void ownsPorts();
  return only;
}

const PORTS_LOCK = 'brivanta-serial-ports';

/** This window's request for the lock; null before it, and after another window had it. */
let ownership: Promise<boolean> | null = null;

/** Whether this window manages the ports. The first one that asks does, until it closes: it holds a lock. */
async function ownsPorts(): Promise<boolean> {
  const locks = globalThis.navigator?.locks;
  if (!locks) return true;
  ownership ??= new Promise((resolve) => {
    void locks.request(PORTS_LOCK, { ifAvailable: true }, (lock) => {
      resolve(lock !== null);
      return lock && new Promise(() => {}); // holds the lock until the window closes
    });
  });
  const owns = await ownership;
  if (!owns) ownership = null; // the other window may have closed by the next call
  return owns;
}

/**
 * Revokes the permission for all ports that may be the radio's, if it is unclear which one is. Returns whether it was
 * unclear: then the sailor has to choose the port again.
 */
export async function revokeAmbiguous(name: PortName): Promise<boolean> {
  if ((await findRadio(name)) !== 'doubtful') return false;
  // The first window may still know which port is which, and revoking would take them from it too.
  if (!(await ownsPorts())) return false;
  for (const port of await portsNamed(name)) if (port !== receiverPort) await port.forget?.();
  const storedName = storedReceiver.read();
  if (!receiverPort && storedName && isSameAdapter(storedName, name)) storedReceiver.write(null);
  return true;
}

/** Subscribes to ports being plugged in. Returns the unsubscribe function. */
export function whenPluggedIn(listener: () => void): () => void {
  serial()?.addEventListener?.('connect', listener);
  return () => serial()?.removeEventListener?.('connect', listener);
}

/** Lets the sailor choose a port in the browser's own list. Browsers show that only right after a press. */
function requestPort(): Promise<SerialPort> {
  const ports = serial();
  if (!ports) throw new TextError(vhfDsc.notSupported);
  return ports.requestPort();
}

/** Lets the sailor choose the radio's port, and revokes the permission for earlier choices. */
export async function chooseRadio(): Promise<SerialPort> {
  const chosen = await requestPort();
  if (chosen === receiverPort) throw new TextError(vhfDsc.isReceiver);
  const ports = (await serial()?.getPorts()) ?? [];
  for (const port of ports) if (port !== chosen && port !== receiverPort) await port.forget?.();
  radioPort = chosen;
  void ownsPorts();
  return chosen;
}

/** Lets the sailor choose the NAVTEX receiver's port. Returns null if he chooses the radio's. */
export async function chooseReceiver(radioName: PortName | null): Promise<SerialPort | null> {
  if (radioName) await findRadio(radioName); // identifies the radio's port, to compare it with the choice
  const chosen = await requestPort();
  if (chosen === radioPort) return null;
  setReceiver(chosen);
  return chosen;
}

function setReceiver(port: SerialPort) {
  receiverPort = port;
  void ownsPorts();
  storedReceiver.write({ ...port.getInfo(), isExpected: true });
}

/** Finds the stored port again, after a restart or when the receiver is plugged in. Null if it is ambiguous. */
export async function findReceiver(): Promise<SerialPort | null> {
  const storedName = storedReceiver.read();
  if (!storedName || receiverPort) return null;
  const [only, another] = (await portsNamed(storedName)).filter((port) => port !== radioPort);
  if (!only || another) return null;
  setReceiver(only);
  return only;
}

export const isReceiverExpected = () => storedReceiver.read()?.isExpected ?? false;

/** The receiver was unplugged. It stays stored, and is found again when it is plugged in. */
export function loseReceiver() {
  receiverPort = null;
}

/**
 * The sailor has disconnected the receiver. If its permission can't be revoked, because it is unplugged or the browser
 * is old, it stays stored, so that it isn't taken for the radio.
 */
export async function forgetReceiver(): Promise<void> {
  const port = receiverPort;
  receiverPort = null;
  const storedName = storedReceiver.read();
  const isRevoked = port?.forget !== undefined;
  await port?.forget?.();
  storedReceiver.write(isRevoked ? null : storedName && { ...storedName, isExpected: false });
}
