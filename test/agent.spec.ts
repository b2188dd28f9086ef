import { expect, type Page, test } from '@playwright/test';
import { openBrivanta, panelHead, roundBrittany, storedRecords } from './brivanta';

const view = { lat: 42, lng: 8, zoom: 6 };
/** Before each answer the program asks the model which tools to call. An empty reply calls none. */
const NO_TOOLS = { text: '' };

test('without a language model the agent answers from the built-in data, with links that open the passages', async ({
  page,
}) => {
  const { standins } = await openBrivanta(page, { view });
  standins.setFaults({ languageModel: { cut: true } });
  await page.getByRole('tab', { name: 'Agent' }).click();
  await page.getByRole('button', { name: 'Best route from Canaries to Caribbean in November?' }).click();
  const talk = page.getByRole('log', { name: 'Conversation' });
  await expect(talk.getByText('No language model answers')).toHaveCount(1);
  await talk.getByRole('button', { name: '[1] Canary Islands to Lesser Antilles' }).click();
  await expect(page.getByRole('button', { name: 'Use as my route' })).toBeVisible();
});

test('the verdict on the active route is in sight below a question about leaving', async ({ page }) => {
  await page.setViewportSize({ width: 1400, height: 620 });
  const { standins } = await openBrivanta(page, { view, stored: roundBrittany });
  const weather = [{ values: { windKn: 50 } }];
  standins.setFaults({ languageModel: { cut: true }, openMeteo: { weather } });
  await page.getByRole('tab', { name: 'Agent' }).click();
  const question = page.getByRole('textbox', { name: 'Ask about routes' });
  await question.fill('Best season for Greece?');
  await question.press('Enter');
  await expect(page.getByText('No language model answers')).toBeVisible();
  await question.fill('Can we leave tomorrow?');
  await question.press('Enter');
  await expect(page.getByText(/^WAIT · 50 kts of wind/)).toBeInViewport({ ratio: 1 });
  await expect(page.getByText(/leaving .* UTC \(\w+ \d\d:\d\d local time\)/)).toBeVisible();
});

test('an answer continues while its tab is closed, and is kept after a restart', async ({ page }) => {
  const { standins } = await openBrivanta(page, { view });
  const reply = Array.from({ length: 300 }, (_, i) => `word${i}`).join(' ');
  standins.setFaults({ languageModel: { says: [NO_TOOLS, { text: reply }] } });
  await page.getByRole('tab', { name: 'Agent' }).click();
  await page.getByRole('textbox', { name: 'Ask about routes' }).fill('How far is Bastia from Calvi?');
  await page.keyboard.press('Enter');
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('button', { name: 'Hide sidebar' }).click();
  await panelHead(page, 'Navigation Agent').click();
  const talk = page.getByRole('log', { name: 'Conversation' });
  await expect(talk).toContainText('word299');
  await page.getByRole('button', { name: 'Expand to sidebar' }).click();
  await expect(talk).toContainText(reply);
  await page.reload();
  await page.getByRole('tab', { name: 'Agent' }).click();
  await expect(talk).toContainText(reply);
  await expect(page.getByText('Written by a language model. Check it')).toBeVisible();
  await page.getByRole('button', { name: 'New conversation' }).click();
  await page.getByRole('button', { name: 'Conversations' }).click();
  await page.getByRole('button', { name: /^How far is Bastia/ }).click();
  await expect(talk).toContainText(reply);
});

test('two windows can continue the same conversation without losing messages, also while one still gets its answer', async ({
  page,
  context,
}) => {
  const { address } = await openBrivanta(page, { view });
  let breakOff = () => {};
  const isBrokenOff = new Promise<void>((resolve) => {
    breakOff = resolve;
  });
  await context.route('**/chat/completions', async (route) => {
    await isBrokenOff;
    await route.abort();
  });
  const ask = async (window: Page, question: string) => {
    await window.getByRole('textbox', { name: 'Ask about routes' }).fill(question);
    await window.keyboard.press('Enter');
    await expect.poll(() => storedRecords(page, 'conversations')).toContain(question);
  };
  const failedAnswers = page.getByText('No language model answers');
  await page.getByRole('tab', { name: 'Agent' }).click();
  await ask(page, 'Best season for Greece?');
  const secondWindow = await context.newPage();
  await secondWindow.goto(address);
  await secondWindow.getByRole('tab', { name: 'Agent' }).click();
  await expect(secondWindow.getByRole('log')).toContainText('Best season for Greece?');
  breakOff();
  await expect(failedAnswers).toHaveCount(1);
  await ask(page, 'Which ports in Malta?');
  await expect(failedAnswers).toHaveCount(2);
  await ask(secondWindow, 'And in Corsica?');
  await expect(secondWindow.getByText('No language model answers')).toHaveCount(1);
  await expect
    .poll(async () => (await storedRecords(page, 'conversations')).match(/"state":"failed"/g))
    .toHaveLength(3);
  await page.reload();
  await page.getByRole('tab', { name: 'Agent' }).click();
  for (const question of ['Best season for Greece?', 'Which ports in Malta?', 'And in Corsica?'])
    await expect(page.getByRole('log')).toContainText(question);
  await expect(failedAnswers).toHaveCount(3);
});

test('a route proposed by the language model is checked: invalid waypoints are reported, and no leg crosses land', async ({
  page,
}) => {
  const { standins } = await openBrivanta(page, { view });
  const text = `Sail round the cape.

\`\`\`brvroute
Round Cap Corse
Marseille | 43.29 | 5.36
North | 95 | 10
Lyon | 45.75 | 4.85
Calvi | 42.57 | 8.76
Baie Inconnue | 42.55 | 9.56
\`\`\``;
  standins.setFaults({ languageModel: { says: [NO_TOOLS, { text }] } });
  await page.getByRole('tab', { name: 'Agent' }).click();
  await page.getByRole('textbox', { name: 'Ask about routes' }).fill('Plan a trip from Marseille to Corsica');
  await page.keyboard.press('Enter');
  const proposal = page.getByRole('region', { name: 'Round Cap Corse' });
  await expect(proposal).toContainText('Proposed by a language model, not computed');
  await expect(proposal).toContainText('North: no usable position given');
  await expect(proposal).toContainText('Lyon: not near open water');
  await expect(proposal).toContainText('Unchecked position: Baie Inconnue');
  await expect(page.getByText('brvroute')).toHaveCount(0);
  await proposal.getByRole('button', { name: 'Plot as route' }).click();
  await page.getByRole('tab', { name: 'Stats' }).click();
  await page.getByRole('tab', { name: 'Safety' }).last().click();
  await expect(page.getByText('No leg crosses land')).toBeVisible();
});

async function openAnalysis(page: Page) {
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Stats' }).click();
  await page.getByRole('tab', { name: 'Safety' }).last().click();
  return page.getByRole('tabpanel').last();
}

test('a language model’s "GO" is hidden when the computed verdict is WAIT', async ({ page }) => {
  const { standins } = await openBrivanta(page, { view, stored: roundBrittany });
  standins.setFaults({
    openMeteo: { status: 503 },
    openMeteoMarine: { status: 503 },
    languageModel: {
      says: [{ to: 'Route Optimizer', text: '## Recommendation\n**GO** at once, the sea is calm.' }],
    },
  });
  const analysis = await openAnalysis(page);
  await expect(analysis).toContainText('WAIT');
  await expect(analysis).toContainText('The language model’s text contradicts the figures', {
    timeout: 30_000,
  });
  await expect(analysis).not.toContainText(/\bGO\b/);
});

test('a route is analysed automatically, and after a change the analysis is marked as outdated', async ({
  page,
}) => {
  const { standins } = await openBrivanta(page, { view, stored: roundBrittany });
  const text = `## Assessment
Wind and sea on the way. **WAIT** for less wind.
\`\`\`
ROUTE:Farther out|48.3,-4.75|47.9,-5.4|47.66,-4.4
\`\`\``;
  const weather = [{ values: { windKn: 50, gustKn: 66, waveM: 6.6, waveS: 11 } }]; // a text with another verdict isn't shown
  standins.setFaults({
    languageModel: { says: [{ to: 'Route Optimizer', text }] },
    openMeteo: { weather },
    openMeteoMarine: { weather },
  });
  const analysis = await openAnalysis(page);
  await expect(analysis).toContainText('Wind and sea on the way.');
  await expect(analysis).toContainText('Written by a language model. Check it');
  await expect(analysis.getByRole('region', { name: 'Farther out' })).toContainText('not computed');
  await expect(analysis).not.toContainText('ROUTE:');
  await page.getByRole('tab', { name: 'Route', exact: true }).click();
  await page.getByRole('button', { name: 'Remove waypoint' }).nth(1).click();
  await expect(page.getByText('2 WPTS')).toBeVisible();
  await openAnalysis(page);
  await expect(analysis).toContainText(/no longer holds: waypoints, departure or verdict have changed/);
  await expect(analysis).not.toContainText('Farther out');
  await analysis.getByText('Analysis history').click();
  await analysis.getByRole('button', { name: /^Round Brittany/ }).click();
  await expect(analysis).toContainText('what it recommended is left out');
});
