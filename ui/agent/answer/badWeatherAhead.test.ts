import { expect, test } from 'vitest';
import { openPageForEachTest } from '../../../tools/standins/testPage';

const standins = openPageForEachTest();

test('"Any gale coming?" and "Is it calm in two days?" tell the gale two days on, which the boat doesn’t meet', async () => {
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { useAgentChat } = await import('../chat/useAgentChat');
  const weather = [
    { values: { windKn: 8, gustKn: 10, waveM: 0.5 } },
    { hours: [48, 60] as [number, number], values: { windKn: 45, gustKn: 58, waveM: 5 } },
  ];
  standins().setFaults({
    languageModel: { status: 503 },
    openMeteo: { weather },
    openMeteoMarine: { weather },
  });
  const { importRoute, setActiveRouteId } = useUserRoutes.getState();
  const way = [
    { id: '1', lat: 48.2, lng: -5.8 },
    { id: '2', lat: 48.1, lng: -5.9 },
  ];
  setActiveRouteId(importRoute('Off Ushant', way));
  for (const question of ['Any gale coming?', 'Is it calm in two days?']) {
    await useAgentChat.getState().ask(question);
    const [first] = useAgentChat.getState().messages.at(-1)?.found ?? [];
    expect(first?.section).toBe('The next bad weather on your route');
    expect(first?.text).toContain('Wind 45 kts');
  }
});
