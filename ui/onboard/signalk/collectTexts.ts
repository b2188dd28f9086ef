import { messageOf } from '../../../common/messageOf';

/** A message of the server. */
export interface ReceivedText {
  text: string;
  /** How long it was held back. That can be hours if the computer slept meanwhile. */
  waitedMs: number;
}

/** News of a connection: messages of the server, its end, or why it couldn't be opened at all. */
export type SocketNews = { texts: ReceivedText[] } | { failure: string } | 'error' | 'closed';

/** With this many messages the listener is told at once: reading more of them together would make the page stand still. */
const MAX_WAITING = 200;

/** Whether a message is an NMEA 0183 sentence without use for the page: most of them are about ships, and their values follow. */
const isUseless = (text: string) => text.startsWith('{"event":"nmea0183"') && !text.includes('RMC,');

/**
 * Connects to a WebSocket server. Its messages are collected until the listener asks for more, and then passed on together:
 * waking the page for each one costs more than reading it. The first is passed on at once. No news follow `close`.
 */
export function collectTexts(url: string, tell: (news: SocketNews) => void) {
  let waiting: { text: string; timeMs: number }[] = [];
  let isAwaited = true;

  /** Passes the messages on, even if there are none. */
  function flush() {
    isAwaited = false;
    const now = Date.now();
    tell({ texts: waiting.map(({ text, timeMs }) => ({ text, waitedMs: Math.max(0, now - timeMs) })) });
    waiting = [];
  }

  function passOn() {
    if (waiting.length > 0) flush();
  }

  let socket: WebSocket | undefined;
  try {
    socket = new WebSocket(url);
    socket.onmessage = ({ data }) => {
      const text = String(data);
      if (isUseless(text)) return;
      waiting.push({ text, timeMs: Date.now() });
      if (isAwaited || waiting.length >= MAX_WAITING) flush();
    };
    socket.onerror = () => tell('error');
    socket.onclose = () => {
      passOn();
      tell('closed');
    };
  } catch (error) {
    tell({ failure: messageOf(error) });
  }
  return {
    flush,
    more() {
      isAwaited = true;
      passOn();
    },
    close() {
      if (!socket) return;
      socket.onmessage = socket.onerror = socket.onclose = null;
      socket.close();
    },
  };
}
