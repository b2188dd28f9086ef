/*
 * Checks which action a quoted label leads to, given the labels around it. Each sentence goes
 * through `splitAtLabels`, which gives the label its context, and then through `actionsFor`, which
 * picks the tab or layer that is meant. The last test does the same with the whole manual in
 * English and French. All of it needs the features that `beforeAll` finds.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { featureFaults, findFeatures } from '../foundFeatures';
import { loadManual } from '../manual/manual';
import { splitAtLabels } from './labels';

beforeAll(async () => {
  // Leaflet reads these globals when it is loaded.
  const target = { addEventListener() {}, removeEventListener() {}, style: {}, screen: {} };
  vi.stubGlobal('navigator', { language: 'en', userAgent: '', platform: '' });
  vi.stubGlobal('document', { ...target, documentElement: target, createElement: () => target });
  vi.stubGlobal('window', target);
  await findFeatures();
  expect(featureFaults).toEqual([]);
});

// The last label of each text is tested or, with `nth`, that one.
test.each([
  { text: 'Open the tab "Routes".', shows: 'TAB route' },
  { text: 'Open "Routes", then "Weather".', shows: 'TAB route/weather' },
  { text: 'Open "Stats", then "Weather".', shows: 'TAB route/stats/weather' },
  { text: 'Open "Routes" and "Briefing". In short it is in "Weather".', nth: 2, shows: 'TAB route/briefing' },
  { text: 'Press "Overlays", and choose "Weather".', shows: undefined }, // a category of layers, which has no action
  { text: 'Press "Overlays", choose "Currents", switch on "Currents".', shows: 'OVERLAY showCurrents' },
  { text: 'Open "Conf", then "Services" and "Boat".', shows: 'TAB config/services/boat' },
  { text: 'Ouvrez « Calques » et « Isobares ».', shows: 'OVERLAY showIsobars' },
  { text: '"Isobars" is in "Overlays".', nth: 1, shows: 'OVERLAY showIsobars' },
  { text: 'Press "Forecast".', shows: 'OVERLAY showForecast' }, // has a button of its own
  { text: 'Press "Forecast", then "Currents".', shows: undefined }, // a layer only if the text also names "Overlays"
  { text: 'Press "Use as my route".', shows: undefined }, // neither a tab nor a layer
])('the action for the label in $text is $shows', async ({ text, nth, shows }) => {
  // Imported here, not at the top: a static import would be evaluated before `beforeAll` has set
  // the globals and found the features.
  const { actionsFor } = await import('./actionsForLabel');
  const labels = splitAtLabels(text, text).flatMap(({ label }) => label ?? []);
  // Without `nth` the index is -1, the last label; `nth: 2` gives index 1.
  const label = labels.at((nth ?? 0) - 1);
  // For "Weather" after "Routes", `route/weather` has closeness 0, the index of its parent's
  // label, and `route/stats/weather` has -3, as only its grandparent is named. The first wins.
  // Only the first action is compared; the second is the highlight that goes with it.
  const [action] = actionsFor(label?.name ?? '', label?.context ?? { before: [], after: [] });
  expect(action && `${action.type} ${action.param}`).toBe(shows);
});

test('every tab that the manual says to open can be opened from the assistant’s reply', async () => {
  const { actionsFor } = await import('./actionsForLabel');
  const { allTabs } = await import('./appFeatures');
  // The names in all languages go into one set, because the manual is read in both.
  const names = new Set(allTabs().flatMap(({ label }) => ('other' in label ? label.other : label)));
  const deadLabels = [...(await loadManual('en')), ...(await loadManual('fr'))].flatMap(
    ({ id, markdown }) => {
      const pieces = splitAtLabels(markdown, markdown);
      return pieces.flatMap(({ label }, i) => {
        // Looks at the text right before the label, which must end with such a word and one white
        // space. In 'Open "Routes", then "Weather"' this holds for "Routes" but not for "Weather".
        const isOpened = /(?:\bopen|\btab|ouvrez|onglet)\s$/i.test(pieces[i - 1]?.text ?? '');
        const isTab = label && isOpened && names.has(label.name);
        return isTab && actionsFor(label.name, label.context).length === 0 ? [`${id}: "${label.name}"`] : [];
      });
    },
  );
  expect(deadLabels).toEqual([]);
});
