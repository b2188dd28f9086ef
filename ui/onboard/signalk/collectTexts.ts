import { messageOf } from '../../../common/messageOf';

/** News of a connection: messages of the server, its end, or why it couldn't be opened at all. */
export type SocketNews = { texts: string[] } | { failure: string } | 'error' | 'closed';

/**
 * Connects to a WebSocket server. Its messages are collected until the listener asks for more, and then passed on together:
 * waking the page for each one costs more than reading it. The first is passed on at once. No news follow `close`.
 */
export function collectTexts(url: string, tell: (news: SocketNews) => void) {
  let texts: string[] = [];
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
      texts.push(String(data));
      if (isAwaited) passOn();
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
