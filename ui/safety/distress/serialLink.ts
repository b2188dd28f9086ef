import { pause } from '../../core/net/pause';

/** What is used of the browser's interface to serial ports. */
interface SerialPort {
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
}

/** How a port is known again: by its adapter. One that is built in has no numbers. */
export interface PortName {
  usbVendorId?: number;
  usbProductId?: number;
}

const serial = () => (globalThis.navigator as { serial?: Serial } | undefined)?.serial;

export const isDscSerialAvailable = () => serial() !== undefined;

interface SerialLink {
  port: SerialPort;
  writer: WritableStreamDefaultWriter<Uint8Array>;
}

let link: SerialLink | null = null;
let tell: (isConnected: boolean) => void = () => {};

/** Listener for the port being opened, closed or pulled out. */
export function followSerialLink(listener: (isConnected: boolean) => void): void {
  tell = listener;
}

function setLink(next: SerialLink | null) {
  link = next;
  tell(next !== null);
}

const isSame = (one: PortName, other: PortName) =>
  one.usbVendorId === other.usbVendorId && one.usbProductId === other.usbProductId;

/**
 * The ports that look like the one that the sailor chose before; they open without a question, also while a finger is
 * still down.
 */
export async function knownPorts(name: PortName): Promise<SerialPort[]> {
  const ports = (await serial()?.getPorts()) ?? [];
  return ports.filter((one) => isSame(one.getInfo(), name));
}

/** The sailor's choice in the browser's own list, which only opens right after a press. Earlier choices are forgotten. */
export async function choosePort(): Promise<SerialPort> {
  const ports = serial();
  if (!ports) throw new Error('This browser has no access to serial ports');
  const chosen = await ports.requestPort();
  for (const port of await ports.getPorts()) if (port !== chosen) await port.forget?.();
  return chosen;
}

const CLOSES_WITHIN_MS = 1000;

/** Rejects when the port can't be written to. An open port doesn't mean that somebody listens. */
export async function connectSerialPort(port: SerialPort, baudRate: number): Promise<PortName> {
  await disconnectSerialPort();
  await port.open({ baudRate });
  if (!port.writable) {
    await port.close();
    throw new Error('Serial port is not writable.');
  }
  const opened = { port, writer: port.writable.getWriter() };
  port.addEventListener('disconnect', () => link === opened && setLink(null));
  setLink(opened);
  return port.getInfo();
}

export async function disconnectSerialPort(): Promise<void> {
  const open = link;
  if (!open) return;
  setLink(null);
  const closed = open.writer.close().then(() => open.port.close());
  await Promise.race([closed.catch(() => {}), pause(CLOSES_WITHIN_MS, undefined)]); // it may have been pulled out
}

/** A line as slow as 4800 baud takes a tenth of a second for a sentence. */
const STUCK_MS = 5000;

export async function writeSerialText(text: string): Promise<void> {
  if (!link) throw new Error('Serial port not connected.');
  const { writer } = link;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stuck = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The serial port takes nothing.')), STUCK_MS);
  });
  try {
    await Promise.race([writer.write(new TextEncoder().encode(text)), stuck]);
  } finally {
    clearTimeout(timer);
  }
}
