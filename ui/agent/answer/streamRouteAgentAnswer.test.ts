import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
beforeEach(async () => {
  vi.resetModules();
  standins = await openPageWithStandins();
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

async function ask(question: string) {
  const { useAgentChat } = await import('../chat/useAgentChat');
  await useAgentChat.getState().ask(question);
  return useAgentChat.getState().messages.at(-1);
}

/** What the model was told for its answer. */
const toldText = () => {
  const asked = standins.requests.filter(({ path }) => path.endsWith('/chat/completions'));
  return JSON.parse(asked.at(-1)?.body ?? '{}').messages[0].content as string;
};

const calviToBastia = { fromLat: 42.57, fromLng: '8.76', toLat: 42.7, toLng: 9.45 };

test('the model answers from the sources, and from distances by water that it has looked up', async () => {
  standins.setFaults({
    languageModel: {
      says: [
        {
          calls: [
            ['compute_distance', calviToBastia],
            ['get_forecast', { lat: 95, lng: 9 }],
            ['fly', {}],
          ],
        },
        { text: '' },
        { text: 'From Calvi to Bastia she sails 65 miles.' },
      ],
    },
  });
  expect(await ask('How far is it from Calvi to Bastia?')).toMatchObject({
    content: 'From Calvi to Bastia she sails 65 miles.',
    state: undefined,
  });
  const told = toldText();
  expect(told).toContain('→ 65.5 nm by water');
  expect(told).toContain('→ Invalid coordinates.');
  expect(told).toContain('→ Unknown tool: fly');
  expect(told).toContain('[1] **Calvi**');
  expect(told).not.toMatch(/sea-?seek|activecaptain/i);
});

test('the answer comes also when looking up fails; what broke off stays, and the next question works', async () => {
  standins.setFaults({
    languageModel: { says: [{ status: 500 }, { text: 'Leave in December. ', end: 'broken' }] },
  });
  const broken = await ask('Best route from Canaries to Caribbean in November?');
  expect(broken).toMatchObject({ content: 'Leave in December. ', state: 'failed' });
  expect(broken?.found?.[0]?.opens).toBe('passage:AN121');
  standins.setFaults({ languageModel: { says: [{ status: 500 }, { status: 500 }] } });
  expect(await ask('Best route from Canaries to Caribbean in May?')).toMatchObject({ state: 'failed' });
  standins.setFaults({ languageModel: { says: [{ text: '' }, { text: 'Too late.' }] } });
  expect(await ask('Best route from Canaries to Caribbean in June?')).toMatchObject({ content: 'Too late.' });
});

test('without a model, too, a question goes on from the one before', async () => {
  standins.setFaults({ languageModel: { status: 503 } });
  await ask('From the Canaries to the Caribbean?');
  const answer = await ask('And in March?');
  expect(answer?.found?.[0]?.opens).toBe('passage:AN121');
  expect(answer?.found?.[0]?.text).toContain('March is in the season.');
});
