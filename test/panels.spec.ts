import { expect, type Locator, type Page, test } from '@playwright/test';
import { openBrivanta } from './brivanta';

const panel = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

async function box(of: Locator) {
  const { x, y, width, height } = (await of.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  return { left: x, top: y, right: x + width, bottom: y + height };
}

const covers = (a: Awaited<ReturnType<typeof box>>, b: typeof a) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/** Whether a click in the middle of it reaches it, and nothing that lies above. */
const isOnTop = (of: Locator) =>
  of.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });

test('panels open beside each other, keep the place they are given, and stay within reach', async ({
  page,
}) => {
  await openBrivanta(page, { stored: { 'brivanta-overlays': { showBarriers: true, showSeaMarks: true } } });
  const zones = panel(page, 'Forbidden zones');
  await page.getByRole('button', { name: 'Go to', exact: true }).click();
  const goTo = panel(page, 'Go to coordinates');
  const open = [zones, goTo, panel(page, 'Sea Marks Legend'), page.getByRole('button', { name: 'Overlays' })];
  for (const one of open) await expect(one).toBeVisible();
  const covered = async () => {
    const places = await Promise.all([...open, page.getByRole('button', { name: 'Measure' })].map(box));
    return places.flatMap((a, i) => places.slice(i + 1).filter((b) => covers(a, b)));
  };
  await expect.poll(covered).toEqual([]);

  // Dragged onto another one it lies above, until that is pressed.
  const head = goTo.getByText('Go to coordinates');
  const from = await box(head);
  const target = await box(zones);
  await page.mouse.move(from.left + 5, from.top + 5);
  await page.mouse.down();
  await page.mouse.move(target.left + 60, target.top + 50, { steps: 4 });
  await page.mouse.up();
  await expect.poll(async () => covers(await box(goTo), target)).toBe(true);
  const put = await box(goTo);
  await expect.poll(() => isOnTop(zones)).toBe(false);
  await zones.getByText('Forbidden zones').click();
  await expect.poll(() => isOnTop(zones)).toBe(true);

  await page.getByRole('button', { name: 'Go to', exact: true }).click();
  await expect(goTo).toBeHidden();
  await page.getByRole('button', { name: 'Go to', exact: true }).click();
  await expect.poll(() => box(goTo)).toEqual(put);

  await page.setViewportSize({ width: 1024, height: 700 });
  const chart = await box(page.locator('.chart'));
  await expect
    .poll(async () =>
      (await Promise.all([zones, goTo].map(box))).every(
        (b) => b.right <= chart.right && b.bottom <= chart.bottom,
      ),
    )
    .toBe(true);
  await zones.getByRole('button', { name: 'Close' }).click();
  await expect(zones).toBeHidden();
});
