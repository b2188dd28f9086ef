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
import { settleRadio, useVhfDsc } from '../../safety/distress/useVhfDsc';
import { navtex } from '../navtexTexts';
import { takeMessages } from './receivedText';
import { followNavtexHistory, recordNavtexText, useNavtex } from './useNavtex';

interface Receiver {
  phase: 'off' | 'connecting' | 'on';
  /** Characters of the message that is coming in. */
  received: number;
  problem: { text: Text; values?: Values } | null;
}

/** A NAVTEX receiver on a cable. It goes on receiving whatever is shown. */
export const useReceiver = create<Receiver>()(() => ({ phase: 'off', received: 0, problem: null }));
const set = useReceiver.setState;

const BAUD_RATE = 4800;
const PROBLEM = 'navtex-receiver';
/** A message whose end was lost is read after such a silence. */
const SILENCE_MS = 60_000;
const AGAIN_MS = 100;
const MOST_SHOWN = 5;

function take(messages: readonly string[]) {
  const received = messages.flatMap((message) => recordNavtexText(message, 'received')).reverse();
  if (received.length === 0) return;
  useNavtex.setState(({ shown }) => {
    const isNew = ({ rawText }: { rawText: string }) => received.every((one) => one.rawText !== rawText);
    return { shown: [...received, ...shown.filter(isNew)].slice(0, MOST_SHOWN) };
  });
}

let reader: ReadableStreamDefaultReader<Uint8Array> | null = null;
let open: SerialPort | null = null;
let reading = Promise.resolve();

async function receive(port: SerialPort): Promise<void> {
  await port.open({ baudRate: BAUD_RATE });
  open = port;
  set({ phase: 'on', received: 0, problem: null });
  useProblems.getState().putAway(PROBLEM);
  reading = readAll(port);
  void reading.then(async () => {
    if (open !== port) return; // disconnected by the sailor
    await close(port);
    loseReceiver();
    set({ phase: 'off', received: 0, problem: { text: navtex.lost } });
    reportProblem({ id: PROBLEM, text: navtex.lost });
  });
}

/** Cuts what comes in into messages until the port is closed or gone. */
async function readAll(port: SerialPort): Promise<void> {
  const decoder = new TextDecoder();
  let buffer = '';
  let silence: ReturnType<typeof setTimeout> | undefined;
  const hear = (text: string) => {
    const { messages, rest } = takeMessages(buffer + text);
    buffer = rest;
    set({ received: buffer.trim().length });
    attempt(() => take(messages));
  };
  const endMessage = () => buffer.includes('ZCZC') && hear('\nNNNN');
  while (open === port && port.readable) {
    const own = port.readable.getReader();
    reader = own;
    try {
      for (;;) {
        const { done, value } = await own.read();
        if (done) break;
        clearTimeout(silence);
        silence = setTimeout(endMessage, SILENCE_MS);
        hear(decoder.decode(value, { stream: true }));
      }
    } catch {
      // Noise on the line ends the stream, and the port has another one; without a port there is none.
    }
    own.releaseLock();
    if (open === port) await pause(AGAIN_MS, undefined);
  }
  clearTimeout(silence);
  endMessage();
}

async function close(port: SerialPort) {
  [reader, open] = [null, null];
  await port.close().catch(() => {}); // it may have been pulled out
}

export async function connectNavtexReceiver(): Promise<void> {
  set({ phase: 'connecting', problem: null });
  try {
    const port = await chooseReceiver(useVhfDsc.getState().config.port);
    if (port) await receive(port);
    else set({ phase: 'off', problem: { text: navtex.isRadio } });
  } catch (error) {
    await forgetReceiver();
    // The sailor has closed the browser's list.
    const isChosen = !(error instanceof DOMException && error.name === 'NotFoundError');
    const problem = { text: navtex.notOpened, values: { reason: errorMessage(error) } };
    set({ phase: 'off', problem: isChosen ? problem : null });
  }
}

export async function disconnectNavtexReceiver(): Promise<void> {
  const [port, own] = [open, reader];
  set({ phase: 'off', received: 0, problem: null });
  useProblems.getState().putAway(PROBLEM);
  if (port) {
    open = null;
    await own?.cancel().catch(() => {});
    await reading;
    await close(port);
  }
  await forgetReceiver();
}

/** Opens the port of before, where it is known which that is. */
async function reconnect(): Promise<void> {
  await settleRadio();
  if (useReceiver.getState().phase !== 'off') return;
  const port = await findReceiver();
  if (!port) return;
  try {
    await receive(port);
  } catch (error) {
    loseReceiver();
    const problem = { text: navtex.notOpened, values: { reason: errorMessage(error) } };
    set({ phase: 'off', problem });
    reportProblem({ id: PROBLEM, ...problem });
  }
}

/** Goes on receiving after a restart, and when the receiver is plugged in again. Returns the clean-up. */
export function openNavtexReceiver(): () => void {
  if (isReceiverExpected())
    void reconnect().then(() => {
      if (isReceiverExpected() && useReceiver.getState().phase === 'off')
        reportProblem({ id: PROBLEM, text: navtex.lost });
    });
  const ends = [followNavtexHistory(), whenPluggedIn(() => void (isReceiverExpected() && reconnect()))];
  return () => {
    for (const end of ends) end();
  };
}
