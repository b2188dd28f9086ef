import { TextError } from '../../core/i18n/textError';
import { pause } from '../../core/net/pause';
import { vhfDsc } from '../texts';
import type { PortName, SerialPort } from './serialPorts';

interface SerialLink {
  port: SerialPort;
  writer: WritableStreamDefaultWriter<Uint8Array>;
  onClose: () => void;
}

/** The radio's open port. There is one for the whole program. */
let link: SerialLink | null = null;

function closeLink() {
  const closed = link;
  link = null;
  closed?.onClose();
}

const CLOSE_TIMEOUT_MS = 1000;

/**
 * Opens the radio's port, after closing the previous one. Calls `onClose` when it is closed or unplugged. Rejects if
 * the port can't be written to. Success doesn't prove that a radio is listening.
 */
export async function connectSerialPort(
  port: SerialPort,
  baudRate: number,
  onClose: () => void,
): Promise<PortName> {
  await disconnectSerialPort();
  await port.open({ baudRate });
  if (!port.writable) {
    await port.close();
    throw new TextError(vhfDsc.notWritable);
  }
  const opened = { port, writer: port.writable.getWriter(), onClose };
  port.addEventListener('disconnect', () => {
    if (link === opened) closeLink();
  });
  link = opened;
  return port.getInfo();
}

export async function disconnectSerialPort(): Promise<void> {
  if (!link) return;
  const { port, writer } = link;
  closeLink();
  const closing = writer.close().then(() => port.close());
  await Promise.race([closing.catch(() => {}), pause(CLOSE_TIMEOUT_MS, undefined)]); // an unplugged port may never close
}

/** Maximum time for writing a sentence, which takes a tenth of a second even at 4800 baud. */
const WRITE_TIMEOUT_MS = 5000;

/** Writes to the radio. Rejects if no port is open, or the text couldn't be written within five seconds. */
export async function writeSerialText(text: string): Promise<void> {
  if (!link) throw new TextError(vhfDsc.notConnected);
  const { writer } = link;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new TextError(vhfDsc.takesNothing)), WRITE_TIMEOUT_MS);
  });
  try {
    await Promise.race([writer.write(new TextEncoder().encode(text)), timeout]);
  } finally {
    clearTimeout(timer);
  }
}
