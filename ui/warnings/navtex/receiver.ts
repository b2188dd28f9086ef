import { create } from 'zustand';
import { errorMessage } from '../../core/i18n/textError';
import type { Text, Values } from '../../core/i18n/texts';
import { attempt } from '../../core/kit/reportFaults';
import { pause } from '../../core/net/pause';
import { reportProblem, useProblems } from '../../core/store/problems';
import {
  chooseReceiver,
  findReceiver,
  forgetReceiver,
  isReceiverExpected,
  loseReceiver,
  type SerialPort,
  whenPluggedIn,
} from '../../safety/distress/serialPorts';
import { checkRadioPort, useVhfDsc } from '../../safety/distress/useVhfDsc';
import { navtex } from '../navtexTexts';
import { takeMessages } from './receivedText';
import { followNavtexHistory, recordNavtexText, useNavtex } from './useNavtex';

/** An open port of the receiver. */
interface Connection {
  port: SerialPort;
  /** Set while the port is being read. */
  reader: ReadableStreamDefaultReader<Uint8Array> | null;
  /** Resolves when reading has ended. */
  ended: Promise<void>;
}

interface Receiver {
  phase: 'off' | 'connecting' | 'on';
  /** Number of characters of the message that is coming in. */
  received: number;
  problem: { text: Text; values?: Values } | null;
  connection: Connection | null;
}

/** The NAVTEX receiver on a serial port. It also receives while the panel is closed. */
export const useReceiver = create<Receiver>()(() => ({
  phase: 'off',
  received: 0,
  problem: null,
  connection: null,
}));
const set = useReceiver.setState;

const BAUD_RATE = 4800;
const PROBLEM_ID = 'navtex-receiver';
/** After this time without any text, a message counts as complete even without "NNNN". */
const SILENCE_MS = 60_000;
/** Pause before reading again after a transmission error. */
const REOPEN_MS = 100;
const MAX_SHOWN_MESSAGES = 5;

/** Records complete messages, and shows them in the panel above the earlier ones. */
function showReceived(texts: readonly string[]) {
  const received = texts.flatMap((text) => recordNavtexText(text, 'received')).reverse();
  if (received.length === 0) return;
  useNavtex.setState(({ shownMessages }) => {
    const earlier = shownMessages.filter(({ rawText }) =>
      received.every((message) => message.rawText !== rawText),
    );
    return { shownMessages: [...received, ...earlier].slice(0, MAX_SHOWN_MESSAGES) };
  });
}

const isOpen = (connection: Connection) => useReceiver.getState().connection === connection;

/** Opens a port and starts to receive from it. */
async function receive(port: SerialPort): Promise<void> {
  await port.open({ baudRate: BAUD_RATE });
  const connection: Connection = { port, reader: null, ended: Promise.resolve() };
  set({ phase: 'on', received: 0, problem: null, connection });
  useProblems.getState().putAway(PROBLEM_ID);
  connection.ended = readMessages(connection);
  void connection.ended.then(async () => {
    if (!isOpen(connection)) return; // disconnected by the sailor
    await close(connection);
    loseReceiver();
    set({ phase: 'off', received: 0, problem: { text: navtex.lost } });
    reportLost();
  });
}

/** Reads from the port until it is closed or unplugged, and splits the text into messages. */
async function readMessages(connection: Connection): Promise<void> {
  const { port } = connection;
  const decoder = new TextDecoder();
  let buffer = '';
  let silenceTimer: ReturnType<typeof setTimeout> | undefined;
  const addText = (text: string) => {
    const { messages, incompleteText } = takeMessages(buffer + text);
    buffer = incompleteText;
    set({ received: buffer.trim().length });
    attempt(() => showReceived(messages));
  };
  /** Completes a message that has begun with "ZCZC", but lacks its end, "NNNN". */
  const endMessage = () => {
    if (buffer.includes('ZCZC')) addText('\nNNNN');
  };
  while (isOpen(connection) && port.readable) {
    const reader = port.readable.getReader();
    connection.reader = reader;
    try {
      for (;;) {
        const { done, value } = await reader.read();
        if (done) break;
        clearTimeout(silenceTimer);
        silenceTimer = setTimeout(endMessage, SILENCE_MS);
        addText(decoder.decode(value, { stream: true }));
      }
    } catch {
      // A transmission error ends the stream, and the port then has a new one. After it is unplugged `readable` is
      // null.
    }
    reader.releaseLock();
    if (isOpen(connection)) await pause(REOPEN_MS, undefined);
  }
  clearTimeout(silenceTimer);
  endMessage();
}

async function close(connection: Connection) {
  if (isOpen(connection)) set({ connection: null });
  await connection.port.close().catch(() => {}); // fails for an unplugged port
}

/** Lets the sailor choose the receiver's port, and starts to receive. */
export async function connectNavtexReceiver(): Promise<void> {
  set({ phase: 'connecting', problem: null });
  try {
    const port = await chooseReceiver(useVhfDsc.getState().config.port);
    if (port) await receive(port);
    else set({ phase: 'off', problem: { text: navtex.isRadio } });
  } catch (error) {
    await forgetReceiver();
    const hasChosenNone = error instanceof DOMException && error.name === 'NotFoundError';
    const problem = { text: navtex.notOpened, values: { reason: errorMessage(error) } };
    set({ phase: 'off', problem: hasChosenNone ? null : problem });
  }
}

export async function disconnectNavtexReceiver(): Promise<void> {
  const { connection } = useReceiver.getState();
  set({ phase: 'off', received: 0, problem: null, connection: null });
  useProblems.getState().putAway(PROBLEM_ID);
  if (connection) {
    await connection.reader?.cancel().catch(() => {});
    await connection.ended;
    await close(connection);
  }
  await forgetReceiver();
}

/** Opens the receiver's earlier port again, if it can be identified. */
async function reconnect(): Promise<void> {
  await checkRadioPort();
  if (useReceiver.getState().phase !== 'off') return;
  const port = await findReceiver();
  if (!port) return;
  try {
    await receive(port);
  } catch (error) {
    loseReceiver();
    const problem = { text: navtex.notOpened, values: { reason: errorMessage(error) } };
    set({ phase: 'off', problem });
    reportProblem({ id: PROBLEM_ID, ...problem });
  }
}

/** Connects the receiver again after a restart, and whenever it is plugged in. Returns the clean-up. */
export function openNavtexReceiver(): () => void {
  void reconnectAtStart();
  const unsubscribeFromHistory = followNavtexHistory();
  const unsubscribeFromPorts = whenPluggedIn(() => {
    if (isReceiverExpected()) void reconnect();
  });
  return () => {
    unsubscribeFromHistory();
    unsubscribeFromPorts();
  };
}

async function reconnectAtStart() {
  if (!isReceiverExpected()) return;
  await reconnect();
  if (isReceiverExpected() && useReceiver.getState().phase === 'off') reportLost();
}

/** Asks the sailor to connect the receiver. The message stays until that is done. */
function reportLost() {
  const action = { label: navtex.serialConnect, run: () => void connectNavtexReceiver() };
  reportProblem({ id: PROBLEM_ID, text: navtex.lost, action });
}
