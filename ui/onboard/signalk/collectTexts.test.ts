import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { redrawIntervalMs, useRedrawPace } from '../../core/session/redrawPace';
import { collectTexts, type SocketNews } from './collectTexts';
import { FakeSocket } from './socketForTests';

let news: SocketNews[];
let close: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.install();
  news = [];
  close = collectTexts('ws://boat', redrawIntervalMs, (one) => news.push(one));
});
afterEach(() => {
  close();
  useRedrawPace.setState(useRedrawPace.getInitialState());
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const server = () => FakeSocket.opened.at(-1) as FakeSocket;

test.each([
  { pace: 'without instruments', state: {}, perSecond: 1 },
  { pace: 'with instruments', state: { instruments: true }, perSecond: 5 },
  { pace: 'at anchor', state: { instruments: true, anchor: true }, perSecond: 1 },
  { pace: 'at night', state: { instruments: true, night: true }, perSecond: 1 },
])('twenty messages a second arrive together $perSecond times a second $pace', ({ state, perSecond }) => {
  useRedrawPace.setState(state);
  const sent = Array.from({ length: 200 }, (_, i) => String(i));
  for (const text of sent) {
    server().sayText(text);
    vi.advanceTimersByTime(50);
  }
  expect(news.length).toBeCloseTo(10 * perSecond, -0.5);
  vi.advanceTimersByTime(1000);
  expect(news.flatMap((one) => (typeof one === 'object' && 'texts' in one ? one.texts : []))).toEqual(sent);
});

test('a message after a pause arrives at once, and the last ones before the end of the connection aren’t lost', () => {
  server().sayText('a');
  expect(news).toEqual([{ texts: ['a'] }]);
  server().sayText('b');
  server().fail();
  expect(news.slice(1)).toEqual(['error', { texts: ['b'] }, 'closed']);
});

test('an address that can’t be connected to is reported', () => {
  vi.stubGlobal('WebSocket', function refuse() {
    throw new SyntaxError('invalid address');
  });
  collectTexts('ws://', redrawIntervalMs, (one) => news.push(one));
  expect(news).toEqual([{ failure: 'invalid address' }]);
});
