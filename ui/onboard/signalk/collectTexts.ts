import { messageOf } from '../../../common/messageOf';

/** A message of the server. */
export interface ReceivedText {
  text: string;
  /** When it arrived. The page may read it much later, for instance after the computer has slept. */
  timeMs: number;
}

/** News of a connection: messages of the server, its end, or why it couldn't be opened at all. */
export type SocketNews = { texts: ReceivedText[] } | { failure: string } | 'error' | 'closed';

/** With this many messages the listener is told at once: reading more of them together would make the page stand still. */
const MAX_WAITING = 200;

/**
 * Connects to a WebSocket server. Its messages are collected until the listener asks for more, and then passed on together:
 * waking the page for each one costs more than reading it. The first is passed on at once. No news follow `close`.
 */
export function collectTexts(url: string, tell: (news: SocketNews) => void) {
  let texts: ReceivedText[] = [];
  let isAwaited = true;

  /** Passes the messages on, even if there are none. */
  function flush() {
    isAwaited = false;
    tell({ texts });
    texts = [];
  }

  function passOn() {
    if (texts.length > 0) flush();
  }

  let socket: WebSocket | undefined;
  try {
    socket = new WebSocket(url);
    socket.onmessage = ({ data }) => {
      texts.push({ text: String(data), timeMs: Date.now() });
      if (isAwaited || texts.length >= MAX_WAITING) flush();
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
