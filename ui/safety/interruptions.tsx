import * as v from 'valibot';
import { DAY_MS } from '../../common/utcTime';
import { type Alarm, setAlarm } from '../core/alarm/alarms';
import { notify } from '../core/alarm/notify';
import { localTime } from '../core/i18n/clock';
import { contentLanguage } from '../core/i18n/language';
import { inBothLanguages, textsIn } from '../core/i18n/texts';
import { confirmed } from '../core/kit/questions';
import { onChangeOf } from '../core/kit/reportFaults';
import { common } from '../core/kit/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { activeWatchesAndRecordings, useActiveWatches, useRecordings } from '../core/session/activeWatches';
import { type Problem, reportProblem, useProblems } from '../core/store/problems';
import { storedValue, transientKey } from '../core/store/storedValue';
import { interruptions } from './texts';
import { unwatchedSince, withGap } from './unwatched';
import { disarm } from './watch/useWatchkeeping';

/** Time after the start by which every watch that was on before has resumed, also one whose code loads later. */
const RESUMED_MS = 15_000;
/**
 * The host reopens a window that the sailor closed during a watch, and the new page asks whether to quit. It waits this
 * long, because the question lists the watches, and most have resumed by then.
 */
const QUESTION_DELAY_MS = 2000;

/** Sounds when no watch has resumed after a restart, as one that a full disk didn't store, until the sailor answers or starts one. */
const WATCH_LOST: Alarm = {
  id: 'watch-lost',
  urgency: 50,
  sound: {
    gain: 0.4,
    // Hertz and milliseconds; 0 Hz is a pause.
    tones: [
      [700, 250],
      [1000, 250],
      [0, 500],
    ],
  },
  notification: { title: 'Brivanta', body: interruptions.lost, tag: 'watch-lost' },
  strip: { text: interruptions.lost, mainButton: { label: common.close, press: () => acceptLoss() } },
};

/** Only now the host learns that no watch is on: if the page had crashed before, the next one would have sounded the alarm again. */
function acceptLoss() {
  setAlarm(WATCH_LOST, false);
  void desktopBridge()?.watches.report(false);
}

/**
 * Tells the desktop host whether a watch or recording is on, so that the host restarts a window or program that crashes
 * during it. After such a restart the sailor sees from when to when no watch was running. Returns the clean-up.
 */
export function openInterruptions(): () => void {
  const host = desktopBridge()?.watches;
  if (!host) return () => {};
  let reportedOn: boolean | null = null; // null until the first report
  let haveResumed = false;
  const reportWatches = async () => {
    const isAnyOn = activeWatchesAndRecordings().length > 0;
    if (isAnyOn) setAlarm(WATCH_LOST, false);
    if (isAnyOn === reportedOn) return;
    if (!isAnyOn && !haveResumed) return; // watches may still be about to resume
    const isFirst = reportedOn === null;
    reportedOn = isAnyOn;
    if (isFirst) {
      const interruption = await host.takeInterruption();
      reportUnwatched(interruption && unwatchedSince(interruption, Date.now()));
      if (interruption?.isClosed) setTimeout(askToQuit, QUESTION_DELAY_MS);
      if (interruption?.isUnattended && !isAnyOn) return setAlarm(WATCH_LOST, true);
    }
    await host.report(reportedOn);
  };
  const resumedTimer = setTimeout(() => {
    haveResumed = true;
    void reportWatches();
  }, RESUMED_MS);
  const unsubscribers = [
    onChangeOf(useActiveWatches, () => void reportWatches()),
    onChangeOf(useRecordings, () => void reportWatches()),
    onChangeOf(useProblems, forgetDismissedGaps),
    host.onQuitAsked(() => void askToQuit()),
  ];
  void reportWatches();
  return () => {
    clearTimeout(resumedTimer);
    for (const unsubscribe of unsubscribers) unsubscribe();
  };
}

const TO_THE_SECOND = { weekday: 'short', hour: '2-digit', minute: '2-digit', second: '2-digit' } as const;
const PROBLEM_ID = 'not-watched';

/**
 * Gaps in the watches, as start and end in epoch milliseconds. They are stored until the sailor dismisses their report,
 * so that after a second crash the first one is still reported.
 */
const storedGaps = storedValue(
  transientKey('brivanta-not-watched'),
  v.array(v.pipe(v.tuple([v.number(), v.number()]), v.readonly())),
  [],
);

/**
 * Reports the gaps in the watches during the last day, including a new one that lasted from `fromMs` until now. With
 * null there is no new one: the earlier report is shown again after a reload of the page.
 */
function reportUnwatched(fromMs: number | null) {
  const now = Date.now();
  const earlierGaps = storedGaps.read().filter(([, to]) => Math.abs(now - to) < DAY_MS);
  const gaps = fromMs === null ? earlierGaps : withGap(earlierGaps, [fromMs, now]);
  if (gaps.length === 0) return;
  const times = inBothLanguages((language) => {
    const t = textsIn(language);
    const clock = (timeMs: number) => localTime(timeMs, TO_THE_SECOND, language);
    return gaps.map(([from, to]) => t(interruptions.fromTo, { from: clock(from), to: clock(to) })).join(', ');
  });
  const values = { times };
  reportProblem({ id: PROBLEM_ID, text: interruptions.notWatched, values });
  if (fromMs === null) return;
  storedGaps.write(gaps);
  useProblems.getState().putAway('anchor-not-watched'); // the anchor's own report of the same gap
  notify({ title: 'Brivanta', body: { text: interruptions.notWatched, values }, tag: PROBLEM_ID });
}

/** Forgets the gaps once the sailor has dismissed the message about them. */
function forgetDismissedGaps({ problems }: { problems: Problem[] }, before: { problems: Problem[] }) {
  const isReported = (reported: Problem[]) => reported.some(({ id }) => id === PROBLEM_ID);
  if (isReported(before.problems) && !isReported(problems)) storedGaps.remove();
}

/** Asks the sailor whether the watches may end. Then quits, or tells the host that they continue. */
async function askToQuit() {
  if (!(await endProgram('quit'))) await desktopBridge()?.watches.keepOn();
}

/** Quits the program or closes its window. Returns false if the sailor wants the watches to go on. */
export async function endProgram(by: 'quit' | 'close'): Promise<boolean> {
  if (!(await mayWatchesEnd())) return false;
  disarm(); // or the next start would miss a check-in, and mark a man overboard
  await desktopBridge()?.menu.run(by);
  return true;
}

/** Whether the program may quit: no watch or recording is on, or the sailor confirms that they end. */
async function mayWatchesEnd(): Promise<boolean> {
  const t = textsIn(contentLanguage());
  const watches = activeWatchesAndRecordings().map((name) => t(name));
  if (watches.length === 0) return true;
  return confirmed({
    title: t(interruptions.question),
    body: t(interruptions.isOn, { watches: watches.join(', ') }),
    action: t(interruptions.end),
    refusal: t(interruptions.goOn),
    destroys: true,
  });
}
