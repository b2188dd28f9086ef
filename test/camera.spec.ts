import { expect, type Page, test } from '@playwright/test';
import { openBrivanta } from './brivanta';

/** Simulates the detection server. The test can change the returned state. */
async function simulateDetectionServer(page: Page) {
  const health = { modelLoaded: true, panoConnected: true, ptzConnected: false };
  const state = {
    /** `blind` is the reason why no ships can be detected; null while they can. */
    health: { ...health, enabled: false, blind: 'noCamera' as string | null },
    password: 'salt',
  };
  const ship = { id: '7', confidence: 0.7, framesSeen: 9, relativeBearing: -14.2, bearing: null };
  await page.route('http://127.0.0.1:8044/**', (route) => {
    const { pathname } = new URL(route.request().url());
    const body = route.request().postDataJSON();
    const json = (value: object, status = 200) =>
      route.fulfill({ status, json: value, headers: { 'Access-Control-Allow-Origin': '*' } });
    if (pathname === '/health') return json(state.health);
    if (pathname === '/detection/toggle') state.health.enabled = body.enabled;
    if (pathname === '/config') {
      if (body.password !== state.password) return json({ error: 'Refused', fault: 'passwordWrong' }, 502);
      state.health.blind = null;
    }
    if (pathname !== '/detections') return json({});
    return state.health.blind ? json({ error: 'Blind' }, 503) : json([{ detection: ship }]);
  });
  return state;
}

test('a configured camera shows the detected ships, its password isn’t stored, and a lost camera is reported', async ({
  page,
}) => {
  const detector = await simulateDetectionServer(page);
  await openBrivanta(page);
  await page.getByRole('tab', { name: 'Detection' }).click();
  const panel = page.getByRole('tabpanel');
  await expect(panel).toContainText('never a lookout: it sees a large ship to some 1.5 NM');
  await panel.getByRole('button', { name: 'Configure camera' }).last().click();
  await panel.getByLabel('IP address').fill('rtsp://skipper:pepper@10.0.0.5/live');
  const connect = panel.getByRole('button', { name: 'Connect' });
  await connect.click();
  await expect(panel.getByRole('alert')).toContainText('refuses this user name or password');
  await panel.getByLabel('IP address').fill('rtsp://skipper:salt@10.0.0.5/live');
  await connect.click();
  await panel.getByRole('button', { name: 'Start Detection' }).click();
  await expect(panel.getByRole('listitem')).toContainText('14° to port');
  await expect(panel).toContainText('Can’t tell which ships have no AIS: no AIS source is connected');
  const kept = await page.evaluate(() => JSON.stringify(localStorage));
  expect(kept).toContain('rtsp://10.0.0.5/live');
  expect(kept).not.toContain('salt');

  detector.health.blind = 'lost';
  await expect(panel.getByRole('alert')).toContainText('Camera connection lost');
  await expect(panel.getByRole('listitem')).toHaveCount(0);
});
