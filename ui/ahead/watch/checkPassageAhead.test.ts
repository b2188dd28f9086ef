import { expect, test } from 'vitest';
import { openPageForEachTest } from '../../../tools/standins/testPage';

const standins = openPageForEachTest();

test('just after the start the verdict on a passage waits for the check of its legs', async () => {
  const weather = [{ values: { windKn: 8, gustKn: 10, waveM: 0.5 } }];
  standins().setFaults({ openMeteo: { weather }, openMeteoMarine: { weather } });
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { useClosedStretches } = await import('../../planning/passage/useClosedLegs');
  const { reasonsAgainst } = await import('../../routing/reasonsAgainst');
  const { passageNow } = await import('./checkPassageAhead');
  const route = useUserRoutes.getState().importRoute('Off Ushant', [
    { id: '1', lat: 48.2, lng: -5.8 },
    { id: '2', lat: 48.1, lng: -5.9 },
  ]);
  useUserRoutes.getState().setActiveRouteId(route);
  setTimeout(() => useClosedStretches.setState({ closedOn: () => [] }), 6000);
  const judged = (await passageNow())?.judged;
  expect(judged?.verdict).toMatch(/^(GO|CAUTION)$/);
  expect(judged && reasonsAgainst(judged)).not.toContain('legsUnchecked');
});
