import { TriangleAlert } from 'lucide-react';
import { useMemo } from 'react';
import { DAY_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { MONTHS_ABBR } from '../../core/i18n/months';
import { type Text, useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Chip, type Signal } from '../../core/kit/signals';
import { useFolded } from '../../core/kit/useFolded';
import {
  analyzeRouteLegs,
  type LegRisk,
  RISK_LABELS,
  type RiskLevel,
} from '../../geo/climate/routeClimateRisk';
import { fractionalMonth } from '../../planning/passage/routeStats';
import styles from '../../planning/planning.module.css';
import { routeStats } from '../../planning/routes/routeTexts';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { PassageStart } from './PassageStart';
import { arrivalText } from './passageTimes';
import { useWholePassage } from './usePassage';

const riskSignal: Record<RiskLevel, Signal> = { low: 'good', medium: 'warn', high: 'danger' };

const RISKS: readonly RiskLevel[] = ['low', 'medium', 'high'];
/** Sort order of the legs: those with cyclones come first, then those with a higher risk, then those with more alerts. */
const gravity = ({ risk, alerts }: LegRisk) =>
  RISKS.indexOf(risk) + alerts.length / 10 + (alerts.some(({ type }) => type === 'cyclone') ? 10 : 0);

const monthName = (month: number) => MONTHS_ABBR[month - 1] as Text;

/** Shows the seasonal weather risks for each leg, in the month in which the boat will be there. */
export function SeasonalRisks({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const language = useContentLanguage();
  const passage = useWholePassage();
  const risks = useMemo(() => {
    if (!passage) return [];
    const { departureMs, legs } = passage;
    const waypoints = route.waypoints.slice(0, legs.length + 1);
    return analyzeRouteLegs({ waypoints }, fractionalMonth(departureMs), undefined, legs);
  }, [route, passage]);
  const { rows, button } = useFolded(risks, (a, b) => gravity(b) - gravity(a));
  if (!passage) return null;
  const { departureMs } = passage;
  const title = (
    <span className={styles.badge}>
      {risks.some((leg) => leg.risk !== 'low' || leg.alerts.length > 0) && (
        <TriangleAlert size={16} color="var(--warn)" aria-label={t(routeStats.seasonRisk)} />
      )}
      {t(routeStats.weatherWindow)}
    </span>
  );
  return (
    <Section title={title} note={t(routeStats.departureOn, { day: dayText(departureMs, language) })}>
      <PassageStart passage={passage} />
      <ul className={styles.list}>
        {rows.map((leg) => (
          <LegRiskRow
            key={leg.legIndex}
            leg={leg}
            date={dayText(departureMs + leg.daysFromDeparture * DAY_MS, language)}
          />
        ))}
      </ul>
      {button}
      <p>
        {t(routeStats.arrivalEst)} <b>{arrivalText(passage, language)}</b>
      </p>
      <p className={kit.soft}>
        <i>{t(routeStats.weatherWindowNote)}</i>
      </p>
    </Section>
  );
}

function LegRiskRow({ leg, date }: { leg: LegRisk; date: string }) {
  const t = useText();
  // Beside an alert for cyclones or squalls, a "low" risk of gales and waves would mislead.
  const showsRisk = leg.risk !== 'low' || leg.alerts.length === 0;
  return (
    <li className={styles.leg}>
      <span className={styles.legNumber}>
        {`WPT ${leg.legIndex + 1}→${leg.legIndex + 2}`} <small className={kit.soft}>{date}</small>
      </span>
      <span className={styles.legChips}>
        {leg.alerts.map(({ type, label }) => (
          <Chip key={t(label)} signal={type === 'cyclone' ? 'danger' : 'warn'}>
            {t(label)}
          </Chip>
        ))}
        <span className={kit.soft}>{t(monthName(leg.fromMonth))}</span>
        {showsRisk && <Chip signal={riskSignal[leg.risk]}>{t(RISK_LABELS[leg.risk])}</Chip>}
      </span>
    </li>
  );
}
