import { useText } from '../../core/i18n/texts';
import { OFFICES } from './ObjectCard';
import { objectFacts as texts } from './objectTexts';
import { useChartObjects } from './useChartObjects';

/** Says where the objects of a legend come from: the hydrographic offices, and the number of their chart cells. */
export function CellSources() {
  const t = useText();
  const cells = useChartObjects((s) => s.objects.cells) ?? [];
  const offices = new Set(cells.map(({ agency }) => OFFICES[agency] ?? agency));
  const names = new Set(cells.map(({ name }) => name));
  if (names.size === 0) return null;
  return `${[...offices].join(', ')} · ${t(texts.cells, { count: names.size })}`;
}
