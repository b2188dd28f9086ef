import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import { offerUndo } from '../../core/kit/undo';
import { useBoat } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedList } from '../../core/store/storedValue';
import { navtex } from '../navtexTexts';
import { decodeNavtexMessage, mergedRepeat, NavtexMessage, navtexMessagesIn } from './navtexMessage';

export const NAVTEX_HISTORY_LIMIT = 50;
const KEY = 'brivanta-navtex-history';
const storedHistory = storedList(KEY, NavtexMessage);

/** The message that the button "Sample" puts into the text field. Its letter and NAVAREA are those of the station CROSS Corsen. */
export const NAVTEX_SAMPLE_MESSAGE = `ZCZC AB12
251400 UTC MAR
NAVAREA II
STRG WND WNG
NW BISCAY FCST WND NW 35-45 KT G 55 KT
BECMG W 25-35 KT BY 252100 UTC
NNNN`;

interface Navtex {
  /** The text field's content: typed, pasted, or read from a photo. */
  text: string;
  /** The messages that the panel shows. */
  shownMessages: readonly NavtexMessage[];
  /** The stored messages, the newest first. */
  history: readonly NavtexMessage[];
}

/** The NAVTEX messages that were typed, received, or read from a photo. */
export const useNavtex = create<Navtex>()(() => ({
  text: '',
  shownMessages: [],
  history: storedHistory.read(),
}));
const set = useNavtex.setState;

/**
 * Adopts the history that another window has stored, so that this one doesn't overwrite it. Returns the unsubscribe
 * function.
 */
export const followNavtexHistory = () =>
  followOtherWindows(KEY, () => set({ history: storedHistory.read() }));

export const setText = (text: string) => set({ text });

/**
 * The boat's last position if it is less than a day old. It helps to identify the station, because only near ones can
 * be received.
 */
function recentBoatPosition(now: number) {
  const { position, isSimulated } = useBoat.getState();
  return position && !isSimulated && Math.abs(now - position.at) < DAY_MS ? position : null;
}

/** Decodes all messages of a text and adds them to the history. A repeated message replaces its earlier copy. */
export function recordNavtexText(received: string, origin: NavtexMessage['origin']): NavtexMessage[] {
  const now = Date.now();
  let history = useNavtex.getState().history;
  const decoded = navtexMessagesIn(received).map((raw) => {
    const earlier = history.find(({ rawText }) => mergedRepeat(rawText, raw) !== null);
    const text = (earlier && mergedRepeat(earlier.rawText, raw)) ?? raw;
    const message = decodeNavtexMessage(text, { origin, now, boat: recentBoatPosition(now) });
    history = [message, ...history.filter((other) => other !== earlier)];
    return message;
  });
  history = history.slice(0, NAVTEX_HISTORY_LIMIT);
  if (decoded.length > 0) storedHistory.write([...history]);
  set({ history });
  return decoded;
}

/** Decodes the text field's content and shows its messages. */
export function decode(): void {
  set({ shownMessages: recordNavtexText(useNavtex.getState().text, 'typed') });
}

export const showMessage = (message: NavtexMessage) =>
  set({ text: message.rawText, shownMessages: [message] });

export function clearNavtexHistory(): void {
  const { history } = useNavtex.getState();
  storedHistory.write([]);
  set({ history: [] });
  offerUndo({ text: navtex.cleared }, () => {
    const restored = [...useNavtex.getState().history, ...history].slice(0, NAVTEX_HISTORY_LIMIT);
    storedHistory.write(restored);
    set({ history: restored });
  });
}
