/*
 * The tests run the copilot against a scripted language model and check what ends up in its store.
 * Instrument values go into the Signal K store, the rules judge them, and the model's reply joins
 * the advice history. An analysis needs a running session, so a test calls `start` before
 * `analyzeNow`, which otherwise returns at once. What a test scripts with `setFaults` has to be in
 * place before the analysis that meets it.
 */
import 'fake-indexeddb/auto';
import { afterEach, expect, test, vi } from 'vitest';
import { openPageForEachTest } from '../../../tools/standins/testPage';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';

const standins = openPageForEachTest();
/**
 * Set anew by `start`. A test that restarts the copilot has to close the first one itself, since
 * the second `start` overwrites this.
 */
let close: () => void;
afterEach(() => close());

/** Starts the program on a boat in a gale, with the logbook recording: only then does the copilot watch the instruments. */
async function start(sessionId = 'session-1') {
  // Imported here and not at the top, so that a `start` after `vi.resetModules()` gets new stores
  // and a new session, as after a reload.
  const { followCopilot, analyzeNow, stopAnalysis } = await import('./followCopilot');
  const { useSignalK } = await import('../../onboard/signalk/useSignalK');
  const { useAutoLog } = await import('../automatic/useAutoLog');
  const { useCopilot } = await import('./useCopilot');
  const empty = emptySignalKSnapshot();
  const wind = { ...empty.environment.wind, speedTrue: 18, directionTrue: 1 }; // 35 knots, in m/s
  const environment = { ...empty.environment, wind, outsidePressure: 101_300 };
  useSignalK.setState({ data: { ...empty, environment, connected: true } });
  close = followCopilot();
  // The new session id makes `followCopilot` create its session. Stored advice is restored only
  // under the same id.
  useAutoLog.setState({ recording: { sessionId, intervalMinutes: 15, startedAt: Date.now() } });
  return { analyzeNow, stopAnalysis, useAutoLog, useCopilot };
}

test('the model reads the instruments, and its text doesn’t change the severity of findings', async () => {
  const { analyzeNow, useCopilot } = await start();
  const calls = [['get_wind', {}] as const, ['get_pressure_trend', {}] as const, ['fly', {}] as const];
  standins().setFaults({
    languageModel: {
      says: [{ calls: calls.map(([name, args]) => [name, args]) }, { text: 'No danger, all calm.' }],
    },
  });
  await analyzeNow();
  const { adviceHistory, judgement, unfinishedText } = useCopilot.getState();
  // The match includes the length: the gale has added no entry of its own. The severity comes from
  // the rules' findings, whatever the text claims.
  expect(adviceHistory).toMatchObject([
    {
      text: 'No danger, all calm.',
      severity: 'warning',
      mcpToolsUsed: ['get_wind', 'get_pressure_trend', 'fly'],
    },
  ]);
  expect(judgement?.findings[0]).toMatchObject({ about: 'wind', severity: 'warning' });
  expect(unfinishedText).toBeNull();
  // The last request carries the tools' results as JSON inside JSON; without the backslashes they
  // can be compared as plain text.
  const modelRequest = (standins().requests.at(-1)?.body ?? '').replaceAll('\\', '');
  for (const text of [
    '"true_speed_kts":35,',
    '{"trend":"insufficient_data","readings":0}',
    'Unknown tool: fly',
    'Wind exceeds 30 kts',
  ])
    expect(modelRequest).toContain(text);
});

test('a storm that the route watch has found is told in both languages', async () => {
  const { analyzeNow, useCopilot } = await start();
  const { useRouteWatch } = await import('../../ahead/danger/useRouteWatch');
  const reasons = [{ text: ['Wind 50 kts', 'Vent 50 kts'] }];
  const storm = {
    severity: 'danger',
    timeMs: Date.now(),
    lat: 46,
    lng: -7,
    waypointName: 'Half-way',
    reasons,
  };
  const findings = { alerts: [storm], changes: [], predictiveAlerts: [], unknown: [], isTooEarly: false };
  useRouteWatch.setState({ findings: findings as never });
  // The rules' judgement is stored before the model is tried, so it outlasts this failure.
  standins().setFaults({ languageModel: { status: 503 } });
  await analyzeNow();
  const told = useCopilot.getState().judgement?.findings.find(({ about }) => about === 'way_ahead');
  // The texts are English, then French. `\s` also matches the no-break space that French puts
  // before a colon.
  expect(told).toMatchObject({
    severity: 'warning',
    text: {
      text: [
        expect.stringMatching(/^On your way: .*Wind 50 kts$/),
        expect.stringMatching(/^Sur votre route\s: .*Vent 50 kts$/),
      ],
    },
  });
});

test('a model without tools gets the conditions as text; without a model only the rules remain', async () => {
  const { analyzeNow, useCopilot } = await start();
  // The replies are used in order: the request with tools fails, and the one without them gets the
  // text.
  standins().setFaults({ languageModel: { says: [{ status: 500 }, { text: 'Reef.' }] } });
  await analyzeNow();
  expect(useCopilot.getState().adviceHistory).toMatchObject([{ text: 'Reef.', mcpToolsUsed: [] }]);
  standins().setFaults({ languageModel: { status: 503 } });
  await analyzeNow();
  expect(useCopilot.getState()).toMatchObject({ hasNoModel: true, unfinishedText: null });
  expect(useCopilot.getState().adviceHistory).toHaveLength(1);
});

test('a model that replies in the wrong language is asked again', async () => {
  const { analyzeNow, useCopilot } = await start();
  const french = { text: 'Le vent est fort : prenez un ris dans la grand-voile.' };
  // Text that reaches the copilot is appended, so the exact match below shows that nothing of the
  // French reply got through.
  standins().setFaults({ languageModel: { says: [french, { text: 'The wind is strong: reef.' }] } });
  await analyzeNow();
  expect(useCopilot.getState().adviceHistory).toMatchObject([{ text: 'The wind is strong: reef.' }]);
});

test('an analysis survives the loss of the boat’s position; stopping the analysis or the recording discards its text', async () => {
  const { analyzeNow, stopAnalysis, useAutoLog, useCopilot } = await start();
  const silent = { text: 'Slow', end: 'silent' } as const;
  // Two analyses take two replies each: a refusal of the tools, then a text that starts and never
  // ends.
  standins().setFaults({ languageModel: { says: [{ status: 500 }, silent, { status: 500 }, silent] } });
  const untilWriting = () => vi.waitFor(() => expect(useCopilot.getState().unfinishedText).toBe('Slow'));
  const stopped = analyzeNow();
  await untilWriting();
  // The session id stays the same, so the analysis goes on.
  useAutoLog.setState({ lacking: 'position', last: null });
  expect(useCopilot.getState().unfinishedText).toBe('Slow');
  stopAnalysis();
  await stopped;
  const ended = analyzeNow();
  await untilWriting();
  useAutoLog.setState({ recording: null });
  await ended;
  // Checked after the aborted analysis has settled, so that a late write to the reset store would
  // show.
  expect(useCopilot.getState()).toMatchObject({
    judgement: null,
    adviceHistory: [],
    unfinishedText: null,
    hasNoModel: false,
  });
});

test('a failed automatic analysis shows no message, unless the sailor has asked for an analysis meanwhile', async () => {
  const { analyzeNow, useCopilot } = await start();
  standins().setFaults({ languageModel: { status: 503 } });
  await analyzeNow({ isAsked: false });
  expect(useCopilot.getState().hasNoModel).toBe(false);
  const automaticAnalysis = analyzeNow({ isAsked: false });
  // The automatic analysis is already registered, so the second call merely sets `isAsked` and
  // returns. The failure then reads that flag from the store and shows the message.
  await Promise.all([analyzeNow(), automaticAnalysis]);
  expect(useCopilot.getState()).toMatchObject({ hasNoModel: true, unfinishedText: null });
});

test('advice survives a restart, and is discarded with its recording', async () => {
  standins().setFaults({ languageModel: { says: [{ status: 500 }, { text: 'Reef.' }] } });
  await (await start()).analyzeNow();
  // Closing resets the store but keeps the browser's storage, so the advice found below was read
  // from there.
  close();
  vi.resetModules();
  const restarted = await start();
  expect(restarted.useCopilot.getState().adviceHistory).toMatchObject([{ text: 'Reef.' }]);
  const recording = { sessionId: 'session-2', intervalMinutes: 15, startedAt: Date.now() };
  // Another session id ends the old session and removes its stored advice.
  restarted.useAutoLog.setState({ recording });
  expect(restarted.useCopilot.getState().adviceHistory).toEqual([]);
});

test('a silent sensor is still reported after a restart', async () => {
  const { storedAdvice } = await import('./storedAdvice');
  const silent = [{ sensor: 'depth', heardAt: Date.now() - 600_000 } as const];
  // Has to precede `start`, which reads the storage once. The depth sounder was last heard 600,000
  // ms, or ten minutes, ago; that time goes into `lastHeard`, although the new snapshot has no
  // depth.
  storedAdvice.write({ sessionId: 'session-1', adviceHistory: [], isUnseen: false, silent });
  const { analyzeNow, useCopilot } = await start();
  await analyzeNow({ isAsked: false });
  expect(useCopilot.getState().judgement?.findings).toContainEqual(
    expect.objectContaining({ about: 'lost depth', severity: 'caution' }),
  );
});
