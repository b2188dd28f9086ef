import { messageOf } from '../../../common/messageOf';

/** News of a connection: messages of the server, its end, or why it couldn't be opened at all. */
export type SocketNews = { texts: string[] } | { failure: string } | 'error' | 'closed';

/**
 * Connects to a WebSocket server and passes its messages on together, at most once per interval: waking the page for each one
 * costs more than reading it. Returns the function that closes the connection; no news follow.
 */
export function collectTexts(url: string, intervalMs: () => number, tell: (news: SocketNews) => void) {
  let texts: string[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  function passOn() {
    timer = undefined;
    if (texts.length === 0) return;
    tell({ texts });
    texts = [];
    timer = setTimeout(passOn, intervalMs());
  }

  let socket: WebSocket;
  try {
    socket = new WebSocket(url);
  } catch (error) {
    tell({ failure: messageOf(error) });
    return () => {};
  }
  socket.onmessage = ({ data }) => {
    texts.push(String(data));
    if (timer === undefined) passOn();
  };
  socket.onerror = () => tell('error');
  socket.onclose = () => {
    clearTimeout(timer);
    passOn();
    tell('closed');
  };
  return () => {
    clearTimeout(timer);
    socket.onmessage = socket.onerror = socket.onclose = null;
    socket.close();
  };
}
