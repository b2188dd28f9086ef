import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { collectTexts, type SocketNews } from './collectTexts';
import { FakeSocket } from './socketForTests';

let news: SocketNews[];
const connect = () => collectTexts('ws://boat', (one) => news.push(one));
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
  expect(news).toEqual([{ texts: ['hello'] }]);
  for (const text of ['a', 'b']) server().sayText(text);
  expect(news).toHaveLength(1);
  more();
  more();
  server().sayText('c');
  expect(news.slice(1)).toEqual([{ texts: ['a', 'b'] }, { texts: ['c'] }]);
  flush();
  server().sayText('the last one');
  server().fail();
  expect(news.slice(3)).toEqual([{ texts: [] }, 'error', { texts: ['the last one'] }, 'closed']);
  close();
  expect(news).toHaveLength(7);
});

test('an address that can’t be connected to is reported', () => {
  vi.stubGlobal('WebSocket', function refuse() {
    throw new SyntaxError('invalid address');
  });
  connect();
  expect(news).toEqual([{ failure: 'invalid address' }]);
});
