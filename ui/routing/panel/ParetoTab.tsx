import { Button } from '@mantine/core';
import { ChartScatter } from 'lucide-react';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import styles from '../routing.module.css';
import { isochrone as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import { ParetoChart } from './ParetoChart';
import { scoreText } from './scoreText';
import { useShownSafety } from './useShownSafety';
import { Waits } from './Waits';

/** The tab in which the sailor selects a variant of the route: a trade-off between time and comfort. */
export function ParetoTab() {
  const t = useText();
  const result = useIsochroneRouting((s) => s.result);
  const showsAllRoutes = useIsochroneRouting((s) => s.showsAllRoutes);
  const withShownSafety = useShownSafety();
  const { selectParetoRoute, showAllRoutes } = useIsochroneRouting.getState();
  if (!result || result.paretoFront.length === 0)
    return (
      <Empty icon={ChartScatter}>{t(result?.isPartialRoute ? texts.noParetoPartial : texts.noPareto)}</Empty>
    );
  const { paretoFront: front, selectedParetoIndex: selectedIndex } = result;
  const selected = front[selectedIndex];
  return (
    <div className={styles.stack}>
      <ParetoChart routes={front} selectedIndex={selectedIndex} onSelect={selectParetoRoute} />
      {front.some(({ route }) => route.seaUnknownHours) && (
        <span className={kit.note}>{t(texts.windScores)}</span>
      )}
      {front.length > 1 && (
        <Button
          aria-pressed={showsAllRoutes}
          variant={showsAllRoutes ? 'light' : 'default'}
          color="yellow"
          onClick={() => showAllRoutes(!showsAllRoutes)}
        >
          {t(texts.showAllRoutes)}
        </Button>
      )}
      {selected && (
        <Section title={t(texts.paretoSelectedRoute)}>
          <Waits route={selected.route} />
          <table className={styles.rows}>
            <tbody>
              {[
                [t(texts.duration), formatDaysHoursMinutes(selected.timeHours)],
                [t(texts.safetyScore), scoreText(withShownSafety(selected.route), 'safetyScore', t)],
                [t(texts.comfortScore), scoreText(selected.route, 'comfortScore', t)],
                [t(texts.distanceNm), `${formatCount(selected.route.totalDistanceNm)} NM`],
              ].map(([label, value]) => (
                <tr key={label}>
                  <th scope="row">{label}</th>
                  <td>{value ?? UNKNOWN}</td>
                </tr>
              ))}
            </tbody>
          </table>
          {selected.isKneePoint && <p className={kit.note}>{t(texts.paretoKneeExplain)}</p>}
        </Section>
      )}
      <Explanation part="pareto" result={result} />
    </div>
  );
}
