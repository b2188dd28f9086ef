import { TextError } from '../../core/i18n/textError';
import { pause } from '../../core/net/pause';
import { vhfDsc } from '../texts';
import type { PortName, SerialPort } from './serialPorts';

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

const CLOSES_WITHIN_MS = 1000;

/** Rejects when the port can't be written to. An open port doesn't mean that somebody listens. */
export async function connectSerialPort(port: SerialPort, baudRate: number): Promise<PortName> {
  await disconnectSerialPort();
  await port.open({ baudRate });
  if (!port.writable) {
    await port.close();
    throw new TextError(vhfDsc.notWritable);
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
  if (!link) throw new TextError(vhfDsc.notConnected);
  const { writer } = link;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stuck = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new TextError(vhfDsc.takesNothing)), STUCK_MS);
  });
  try {
    await Promise.race([writer.write(new TextEncoder().encode(text)), stuck]);
  } finally {
    clearTimeout(timer);
  }
}
