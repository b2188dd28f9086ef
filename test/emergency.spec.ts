import { expect } from '@playwright/test';
import { launchBoat } from './boat';
import { activeRoute, openBrivanta } from './brivanta';
import { startDesktop } from './desktop';
import { test } from './ending';

test('the sun compass agrees with an almanac, and is updated while it is open', async ({ page }) => {
  await page.clock.install({ time: '2026-06-21T10:02Z' });
  await openBrivanta(page, { view: { lat: 45, lng: 0, zoom: 6 } });
  await page.getByRole('tab', { name: 'Emergency' }).click();
  const sun = page.getByRole('region', { name: 'Sun Compass' });
  await expect(sun).toContainText('Height above the horizon57.'); // 57.4° in an almanac
  await page.clock.fastForward('02:00:00');
  await expect(sun).toContainText('Sun bears (true)180.'); // local noon
  await expect(sun).toContainText('Height above the horizon68.4°'); // 90° − 45° latitude + 23.4° declination
});

test('without a language model the handbook answers', async () => {
  const { page } = await startDesktop({ stored: {} });
  await page.getByRole('tab', { name: 'Emergency' }).click();
  await page.getByRole('button', { name: 'Emergency AI Assistant' }).click();
  await expect(page.getByText('The handbook is available')).toBeVisible();
  await page.getByRole('button', { name: 'What course to the nearest port?' }).click();
  const talk = page.getByRole('log', { name: 'Conversation' });
  await expect(talk).toContainText('No language model answers');
  await expect(talk).toContainText('in a straight line, land may lie between');
  await expect(talk).toContainText('[2] Before anything elseThe course to the nearest port');
  // The conversation is kept when its view closes.
  await page.getByRole('tab', { name: 'Safety' }).click();
  await page.getByRole('tab', { name: 'Emergency' }).click();
  await page.getByRole('button', { name: 'Emergency AI Assistant' }).click();
  await expect(talk).toContainText('[2] Before anything else');
});

test('exporting planned watches twice adds them to the official log once, and a new entry isn’t filled in from them', async ({
  page,
}) => {
  const crew = ['Anna', 'Ben'].map((name) => ({ id: name, name, color: '#60a5fa' }));
  const places = [
    { lat: 27.9, lng: -15.6, name: 'Las Palmas' },
    { lat: 13, lng: -59.4, name: 'Barbados' },
  ];
  await openBrivanta(page, { stored: { ...activeRoute('Trades', places), 'brivanta-crew': crew } });
  const openWatches = async () => {
    await page.getByRole('tab', { name: 'Routes' }).click();
    await page.getByRole('tab', { name: 'Crew' }).first().click();
    await page.getByRole('tab', { name: 'Planning' }).click();
  };
  await openWatches();
  await page.getByRole('button', { name: 'Generate watches' }).click();
  await expect(page.getByText(/^The forecast ends .* unknown\.$/)).toBeVisible();
  const exportWatches = page.getByRole('button', { name: 'Export to logbook' });
  await exportWatches.click();
  await page.getByRole('button', { name: 'Open the log' }).click();
  await page.getByRole('button', { name: 'New voyage' }).click();
  await page.getByLabel('Departure port').fill('Las Palmas');
  await page.getByRole('button', { name: 'Create' }).click();

  const count = page.getByText(/^\d+ planned watches are in the official log\.$/);
  await openWatches();
  await exportWatches.click();
  const summary = await count.textContent();
  await page.getByRole('button', { name: 'Generate watches' }).click();
  await exportWatches.click();
  await expect(count).toHaveText(summary ?? '');

  await page.getByRole('tab', { name: 'Log', exact: true }).click();
  await page.getByRole('tab', { name: 'Official' }).click();
  const watches = page.locator('tbody').filter({ hasText: 'Planned · [Watch change]' });
  await expect(watches).toHaveCount(Number.parseInt(summary ?? '', 10));
  await expect(watches.first()).toContainText('reckoned');
  await page.getByRole('button', { name: 'Add entry' }).click();
  await expect(page.getByLabel('Watch leader')).toHaveValue('');
});

test('under way the watches are planned from the boat’s position, and unmanned watches don’t count as rest', async ({
  page,
}) => {
  const boat = await launchBoat();
  const crew = ['Anna', 'Ben'].map((name) => ({ id: name, name, color: '#60a5fa' }));
  const places = [
    { lat: 0, lng: -20 },
    { lat: 0, lng: -40 },
  ];
  const stored = { 'brivanta-crew': crew, 'brivanta-signalk-endpoint': boat.address };
  await openBrivanta(page, { stored: { ...activeRoute('Line', places), ...stored } });
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Crew' }).first().click();
  await page.getByRole('tab', { name: 'Planning' }).click();
  await expect(page.getByText('Under way')).toHaveCount(0);
  boat.sendValues({
    'navigation.position': { latitude: 0, longitude: -39 },
    'navigation.speedOverGround': 3,
  });
  await expect(page.getByText('Under way: from where the boat is now.')).toBeVisible();
  await page.getByRole('button', { name: 'Generate watches' }).click();
  await expect(page.getByText('Anna 6h')).toBeVisible(); // 60 miles at 6 kn: 4 h for Anna, 4 h for Ben and 2 h for Anna

  // After the swap Anna has the last two watches, without a rest between them. The review judges this before it is saved.
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.getByRole('button', { name: 'Swap with the next watch' }).first().click();
  await page.getByRole('tab', { name: 'Review' }).click();
  await expect(page.getByText('Anna 0.0h rest')).toBeVisible();
  await page.getByRole('tab', { name: 'Planning' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();

  await page.getByRole('tab', { name: 'Crew' }).last().click();
  for (const { name } of crew) await page.getByRole('button', { name: `Remove ${name}` }).click();
  await page.getByRole('tab', { name: 'Review' }).click();
  await expect(page.getByText('Some of these watches have nobody on them')).toBeVisible();
  await expect(page.getByText('Everybody gets enough rest')).toHaveCount(0);
});
