import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { startStandins } from '../../tools/standins/server';
import { startLoopbackServer } from '../loopbackServer';
import { relayTo } from './aisRelay';

const subscription = (APIKey: string) =>
  JSON.stringify({ APIKey, BoundingBoxes: [[[43, 5], [44, 6]]], FilterMessageTypes: [] }); // biome-ignore format: a box

test('the page hears the stream that refuses pages, and why it is refused', async () => {
  const standins = await startStandins();
  const url = `${standins.address}/aisStream/v0/stream`;
  const host = await startLoopbackServer(0, {}, undefined, {
    '/ais-stream': relayTo(url),
    '/nowhere': relayTo('ws://127.0.0.1:1'),
  });
  const origin = `http://127.0.0.1:${host.port}`;
  const open = (path: string) => new WebSocket(`ws://127.0.0.1:${host.port}${path}`, { origin });

  const page = open('/ais-stream');
  await once(page, 'open');
  page.send(subscription('mine'));
  const [frame, isBinary] = await once(page, 'message');
  expect(isBinary).toBe(false);
  expect(JSON.parse(String(frame))).toMatchObject({ MetaData: { MMSI: 211999001 } });
  page.send(subscription('wrong'));
  await once(page, 'close');

  const [error] = await once(open('/nowhere'), 'error');
  expect(error.message).toContain('502');
  await host.close();
  await standins.close();
});
