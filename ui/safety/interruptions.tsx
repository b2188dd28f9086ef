import * as v from 'valibot';
import { DAY_MS } from '../../common/utcTime';
import { notify } from '../core/alarm/notify';
import { localTime } from '../core/i18n/clock';
import { contentLanguage } from '../core/i18n/language';
import { inBothLanguages, textsIn } from '../core/i18n/texts';
import { confirmed } from '../core/kit/questions';
import { onChangeOf } from '../core/kit/reportFaults';
import { desktopBridge } from '../core/net/desktopBridge';
import { useInEarnest, useRecordings, watchesOn } from '../core/session/inEarnest';
import { type Problem, reportProblem, useProblems } from '../core/store/problems';
import { storedValue, whatPasses } from '../core/store/storedValue';
import { interruptions } from './texts';
import { unwatchedSince, withGap } from './unwatched';

/** Every watch that was on before has begun again by then, also one whose code loads later. */
const SETTLED_MS = 15_000;
/** Most of them much sooner: the question names all that would end. */
const LATE_MS = 2000;

/** Lets the host bring window and program back while a watch is on, and tells afterwards that nobody watched. */
export function openInterruptions(): () => void {
  const host = desktopBridge()?.watches;
  if (!host) return () => {};
  let areOn: boolean | null = null;
  let isSettled = false;
  const look = async () => {
    const nowOn = watchesOn().length > 0;
    if (nowOn === areOn || !(nowOn || isSettled)) return;
    const isFirst = areOn === null;
    areOn = nowOn;
    if (isFirst) {
      const interruption = await host.takeInterruption();
      tellUnwatched(interruption && unwatchedSince(interruption, Date.now()));
      if (interruption?.isClosed) setTimeout(askToQuit, LATE_MS);
    }
    await host.report(areOn);
  };
  const settled = setTimeout(() => {
    isSettled = true;
    void look();
  }, SETTLED_MS);
  const ends = [
    onChangeOf(useInEarnest, () => void look()),
    onChangeOf(useRecordings, () => void look()),
    onChangeOf(useProblems, heedPutAway),
    host.onQuitAsked(() => void askToQuit()),
  ];
  void look();
  return () => {
    clearTimeout(settled);
    for (const end of ends) end();
  };
}

const TO_THE_SECOND = { weekday: 'short', hour: '2-digit', minute: '2-digit', second: '2-digit' } as const;
const ID = 'not-watched';

/** What the sailor hasn't put away yet: whoever sleeps through the first death has to read of it after the second. */
const storedGaps = storedValue(
  whatPasses('brivanta-not-watched'),
  v.array(v.pipe(v.tuple([v.number(), v.number()]), v.readonly())),
  [],
);

/** Names the times that nobody watched. Without a new one they are those that a reload took from the screen. */
function tellUnwatched(from: number | null) {
  const now = Date.now();
  const known = storedGaps.read().filter(([, to]) => Math.abs(now - to) < DAY_MS);
  const gaps = from === null ? known : withGap(known, [from, now]);
  if (gaps.length === 0) return;
  const times = inBothLanguages((language) => {
    const clock = (time: number) => localTime(time, TO_THE_SECOND, language);
    const fromTo = ([from, to]: readonly [number, number]) => ({ from: clock(from), to: clock(to) });
    return gaps.map((gap) => textsIn(language)(interruptions.fromTo, fromTo(gap))).join(', ');
  });
  const values = { times };
  reportProblem({ id: ID, text: interruptions.notWatched, values });
  if (from === null) return;
  storedGaps.write(gaps);
  useProblems.getState().putAway('anchor-not-watched'); // says the same of the anchor alone
  notify({ title: 'Brivanta', body: { text: interruptions.notWatched, values }, tag: ID });
}

/** Forgets the gaps once their strip is put away. */
function heedPutAway({ problems }: { problems: Problem[] }, before: { problems: Problem[] }) {
  const isTold = (all: Problem[]) => all.some(({ id }) => id === ID);
  if (isTold(before.problems) && !isTold(problems)) storedGaps.remove();
}

async function askToQuit() {
  if (await mayWatchesEnd()) await desktopBridge()?.menu.run('quit');
  else await desktopBridge()?.watches.keepOn();
}

/** Whether nothing keeps watch, or the sailor wants it to end. */
export async function mayWatchesEnd(): Promise<boolean> {
  const t = textsIn(contentLanguage());
  const watches = watchesOn().map((name) => t(name));
  if (watches.length === 0) return true;
  return confirmed({
    title: t(interruptions.question),
    body: t(interruptions.isOn, { watches: watches.join(', ') }),
    action: t(interruptions.end),
    refusal: t(interruptions.goOn),
    destroys: true,
  });
}
