import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { collectTexts, type SocketNews } from './collectTexts';
import { FakeSocket } from './socketForTests';

let news: (SocketNews | string[])[];
const connect = () =>
  collectTexts('ws://boat', (one) =>
    news.push(typeof one === 'object' && 'texts' in one ? one.texts.map(({ text }) => text) : one),
  );
const server = () => FakeSocket.opened.at(-1) as FakeSocket;

beforeEach(() => {
  FakeSocket.install();
  news = [];
});
afterEach(() => {
  vi.unstubAllGlobals();
});

test('messages arrive together when they are asked for, and at once if there were none', () => {
  const { more, flush, close } = connect();
  server().sayText('hello');
  expect(news).toEqual([['hello']]);
  for (const text of ['a', 'b']) server().sayText(text);
  expect(news).toHaveLength(1);
  more();
  more();
  server().sayText('c');
  expect(news.slice(1)).toEqual([['a', 'b'], ['c']]);
  flush();
  server().sayText('the last one');
  server().fail();
  expect(news.slice(3)).toEqual([[], 'error', ['the last one'], 'closed']);
  close();
  expect(news).toHaveLength(7);
});

test('many messages arrive before they are asked for, a part at a time', () => {
  connect();
  for (let i = 0; i <= 500; i++) server().sayText('wind');
  expect(news).toMatchObject([{ length: 1 }, { length: 200 }, { length: 200 }]);
});

test('an address that can’t be connected to is reported', () => {
  vi.stubGlobal('WebSocket', function refuse() {
    throw new SyntaxError('invalid address');
  });
  connect();
  expect(news).toEqual([{ failure: 'invalid address' }]);
});
