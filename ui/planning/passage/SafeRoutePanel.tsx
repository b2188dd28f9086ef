import { Switch } from '@mantine/core';
import { RefreshCw } from 'lucide-react';
import { openingsOn } from '../../../common/land/openings';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { type Condition, Notice, StateMark } from '../../core/kit/signals';
import { useFolded } from '../../core/kit/useFolded';
import { flyTo } from '../../core/session/useFlyTo';
import styles from '../planning.module.css';
import { safeRoute } from '../routes/routeTexts';
import { useWayHints } from './ClosedLegsNotice';
import { type SafeLeg, toggleWayRoundLand, useIsLedRoundLand, useSafeLegs } from './useSafeLegs';

/** The sign beside a leg, such as a green dot for "connected". */
const CONDITIONS: Record<SafeLeg['status'], Condition> = {
  computing: 'starting',
  success: 'connected',
  fallback: 'off', // short, and not listed
  error: 'failed',
};

/** The extra distance round land, to sort by. A leg without a way by water comes first. */
const detourNm = ({ status, safeDistanceNm, directDistanceNm }: SafeLeg) =>
  status === 'error' ? Number.MAX_VALUE : safeDistanceNm - directDistanceNm;

/** Panel with the switch that leads the active route round land, and the result for each leg. */
export function SafeRoutePanel() {
  const { safeLegs, isComputing, recompute } = useSafeLegs();
  const enabled = useIsLedRoundLand();
  const t = useText();
  const hints = useWayHints();
  const countOf = (status: SafeLeg['status']) => safeLegs.filter((leg) => leg.status === status).length;
  const total = (distance: 'directDistanceNm' | 'safeDistanceNm') =>
    safeLegs.reduce((sum, leg) => sum + leg[distance], 0).toFixed(0);
  const failedCount = countOf('error');
  const routedLegs = safeLegs.filter(({ status }) => status !== 'fallback');
  const { rows, button } = useFolded(routedLegs, (a, b) => detourNm(b) - detourNm(a));
  return (
    <Section
      title={t(safeRoute.title)}
      note={
        <span className={styles.badge}>
          {isComputing && <StateMark condition="starting">{t(safeRoute.computing)}</StateMark>}
          <IconButton icon={RefreshCw} label={t(safeRoute.recompute)} onClick={recompute} />
          <Switch
            checked={enabled}
            onChange={toggleWayRoundLand}
            label={t(enabled ? safeRoute.enabled : safeRoute.disabled)}
            aria-label={t(safeRoute.title)}
          />
        </span>
      }
    >
      {!enabled && <span className={kit.soft}>{t(safeRoute.purpose)}</span>}
      {enabled && countOf('success') > 0 && (
        <Figures
          figures={[
            { label: t(safeRoute.directDistance), value: total('directDistanceNm'), unit: 'NM' },
            { label: t(safeRoute.safeDistance), value: total('safeDistanceNm'), unit: 'NM' },
          ]}
        />
      )}
      {enabled && (
        <ul className={styles.list}>
          {rows.map((leg) => (
            <SafeLegRow key={leg.legIndex} leg={leg} />
          ))}
        </ul>
      )}
      {enabled && button}
      {hints.length > 0 && <Notice signal="warn">{hints}</Notice>}
      {failedCount > 0 && !isComputing && (
        <Notice signal="danger">{t(safeRoute.fallback, { count: failedCount })}</Notice>
      )}
    </Section>
  );
}

function SafeLegRow({ leg }: { leg: SafeLeg }) {
  const t = useText();
  const middle = leg.points[Math.floor(leg.points.length / 2)];
  const leadsThroughOpening = openingsOn(leg.points).length > 0;
  const name = t(safeRoute.legStatus, { leg: `${leg.legIndex + 1} → ${leg.legIndex + 2}` });
  return (
    <li className={styles.leg}>
      <StateMark condition={leadsThroughOpening ? 'warning' : CONDITIONS[leg.status]}>
        {middle ? (
          <button type="button" className={styles.link} onClick={() => flyTo(middle.lat, middle.lng)}>
            {name}
          </button>
        ) : (
          name
        )}
      </StateMark>
      <span className={styles.legChips}>
        {leg.status === 'success' && `${formatCount(leg.safeDistanceNm)} NM`}
      </span>
    </li>
  );
}
