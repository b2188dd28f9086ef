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
const stored = storedList(KEY, NavtexMessage);

/** The station of the built-in sample is CROSS Corsen. */
export const NAVTEX_SAMPLE_MESSAGE = `ZCZC AB12
251400 UTC MAR
NAVAREA II
STRG WND WNG
NW BISCAY FCST WND NW 35-45 KT G 55 KT
BECMG W 25-35 KT BY 252100 UTC
NNNN`;

interface Navtex {
  /** What is being typed or was read from a picture. */
  text: string;
  /** The messages on show, the newest received first. */
  shown: readonly NavtexMessage[];
  /** The newest first. */
  history: readonly NavtexMessage[];
}

/** The NAVTEX messages that were typed, received or photographed. */
export const useNavtex = create<Navtex>()(() => ({ text: '', shown: [], history: stored.read() }));
const set = useNavtex.setState;

/** So that no window writes over what another has received. Returns the unsubscribe function. */
export const followNavtexHistory = () => followOtherWindows(KEY, () => set({ history: stored.read() }));

export const setText = (text: string) => set({ text });

/** Where the boat was last heard of, if that is of today: far stations aren't heard. */
function boatOfToday(now: number) {
  const { position, isSimulated } = useBoat.getState();
  return position && !isSimulated && Math.abs(now - position.at) < DAY_MS ? position : null;
}

/** Reads all messages of a text and puts them at the head of the history. A repeat takes the place of its first copy. */
export function recordNavtexText(text: string, origin: NavtexMessage['origin']): NavtexMessage[] {
  const now = Date.now();
  let history = useNavtex.getState().history;
  const decoded = navtexMessagesIn(text).map((raw) => {
    const repeated = history.flatMap((held) => {
      const merged = mergedRepeat(held.rawText, raw);
      return merged === null ? [] : [{ held, merged }];
    })[0];
    const message = decodeNavtexMessage(repeated?.merged ?? raw, { origin, now, boat: boatOfToday(now) });
    history = [message, ...history.filter((held) => held !== repeated?.held)];
    return message;
  });
  history = history.slice(0, NAVTEX_HISTORY_LIMIT);
  if (decoded.length > 0) stored.write([...history]);
  set({ history });
  return decoded;
}

export function decode(): void {
  set({ shown: recordNavtexText(useNavtex.getState().text, 'typed') });
}

export const showMessage = (message: NavtexMessage) => set({ text: message.rawText, shown: [message] });

export function clearNavtexHistory(): void {
  const { history } = useNavtex.getState();
  stored.write([]);
  set({ history: [] });
  offerUndo({ text: navtex.cleared }, () => {
    const all = [...useNavtex.getState().history, ...history].slice(0, NAVTEX_HISTORY_LIMIT);
    stored.write(all);
    set({ history: all });
  });
}
