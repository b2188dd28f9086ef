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
/**
 * Identifies a port after a restart, by its USB adapter. Built-in ports have no ids, and adapters of the same model
 * have the same ones.
 */
export const PortName = v.object({ usbVendorId: usb, usbProductId: usb });
export type PortName = v.InferOutput<typeof PortName>;

const serial = () => (globalThis.navigator as { serial?: Serial } | undefined)?.serial;

export const isSerialAvailable = () => serial() !== undefined;

const isSameAdapter = (a: PortName, b: PortName) =>
  a.usbVendorId === b.usbVendorId && a.usbProductId === b.usbProductId;

/**
 * The NAVTEX receiver's port, stored while the page has permission to open it, so that no distress call is written to
 * it. Two adapters of the same model can be distinguished only while the program holds their port objects: not after a
 * restart, nor after both were unplugged. `isExpected`: the receiver is to be connected again automatically, or by the sailor if
 * the permission had to be revoked (`isRevoked`).
 */
const storedReceiver = storedValue(
  transientKey('brivanta-navtex-port'),
  v.nullable(
    v.object({
      ...PortName.entries,
      isExpected: v.optional(v.boolean(), true),
      isRevoked: v.optional(v.boolean(), false),
    }),
  ),
  null,
);
/** The receiver's port; null while the page has no permission to open it. */
function permittedReceiver() {
  const stored = storedReceiver.read();
  return stored?.isRevoked ? null : stored;
}
/** The ports that this window has identified as the radio's and the receiver's. */
let radioPort: SerialPort | null = null;
let receiverPort: SerialPort | null = null;

const portsNamed = async (name: PortName) =>
  ((await serial()?.getPorts()) ?? []).filter((port) => isSameAdapter(port.getInfo(), name));

/**
 * Finds the radio's port among those that the page already has permission to open, so that the sailor needn't choose
 * it. Returns 'ambiguous' if it is unclear which port is the radio's.
 */
export async function findRadio(name: PortName): Promise<SerialPort | 'unplugged' | 'ambiguous'> {
  const candidates = (await portsNamed(name)).filter((port) => port !== receiverPort);
  if (radioPort && candidates.includes(radioPort)) return radioPort;
  const storedName = permittedReceiver();
  const mayBeReceiver = !receiverPort && storedName !== null && isSameAdapter(storedName, name);
  const [only, another] = candidates;
  if (!only) return 'unplugged';
  if (another || mayBeReceiver) return 'ambiguous';
  radioPort = only;
  void lockPorts();
  return only;
}

const PORTS_LOCK = 'brivanta-serial-ports';

/**
 * This window's request for the lock on the ports; null before the first one, and after a refusal because another
 * window holds it.
 */
let lockRequest: Promise<boolean> | null = null;

/** Takes the lock on the ports and holds it until this window closes. Returns false if another window has it. */
async function lockPorts(): Promise<boolean> {
  const locks = globalThis.navigator?.locks;
  if (!locks) return true;
  lockRequest ??= new Promise((resolve) => {
    void locks.request(PORTS_LOCK, { ifAvailable: true }, (lock) => {
      resolve(lock !== null);
      return lock && new Promise(() => {}); // holds the lock until the window closes
    });
  });
  const hasLock = await lockRequest;
  if (!hasLock) lockRequest = null; // the other window may have closed by the next call
  return hasLock;
}

/**
 * If it is unclear which port is the radio's, revokes the permission for all candidates and returns true: the sailor has
 * to choose the port again.
 */
export async function revokeAmbiguous(name: PortName): Promise<boolean> {
  if ((await findRadio(name)) !== 'ambiguous') return false;
  // Another window that has the lock may still distinguish the ports, and would lose its permissions too.
  if (!(await lockPorts())) return false;
  for (const port of await portsNamed(name)) if (port !== receiverPort) await port.forget?.();
  const storedName = permittedReceiver();
  if (!receiverPort && storedName && isSameAdapter(storedName, name))
    storedReceiver.write({ ...storedName, isRevoked: true });
  return true;
}

/** Subscribes to ports being plugged in. Returns the unsubscribe function. */
export function whenPluggedIn(listener: () => void): () => void {
  serial()?.addEventListener?.('connect', listener);
  return () => serial()?.removeEventListener?.('connect', listener);
}

/** Lets the sailor choose a port in the browser's own list, which browsers show only right after a click. */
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
  void lockPorts();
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
  void lockPorts();
  storedReceiver.write({ ...port.getInfo(), isExpected: true, isRevoked: false });
}

/** Finds the stored port again, after a restart or when the receiver is plugged in. Null if it is missing or ambiguous. */
export async function findReceiver(): Promise<SerialPort | null> {
  const storedName = permittedReceiver();
  if (!storedName || receiverPort) return null;
  const [only, another] = (await portsNamed(storedName)).filter((port) => port !== radioPort);
  if (!only || another) return null;
  setReceiver(only);
  return only;
}

export const isReceiverExpected = () => storedReceiver.read()?.isExpected ?? false;

/**
 * Handles the unplugging of the receiver. Its port stays stored, so that `findReceiver` finds it when it is plugged in
 * again.
 */
export function loseReceiver() {
  receiverPort = null;
}

/**
 * Forgets the receiver after the sailor has disconnected it. If the permission for its port can't be revoked, because
 * it is unplugged or the browser is old, the port stays stored, so that it isn't taken for the radio's.
 */
export async function forgetReceiver(): Promise<void> {
  const port = receiverPort;
  receiverPort = null;
  const storedName = storedReceiver.read();
  const isRevoked = port?.forget !== undefined;
  await port?.forget?.();
  storedReceiver.write(isRevoked ? null : storedName && { ...storedName, isExpected: false });
}
