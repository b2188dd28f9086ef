import { ActionIcon, Input, NumberInput } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { HOUR_MS } from '../../../common/utcTime';
import { formatEtaHours } from '../../core/i18n/durations';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { SETTINGS_STORAGE_KEYS, typedNumber, useSetting, writeSetting } from '../../core/settings/settings';
import { usePassage } from '../../routing/passage/usePassage';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { dayAndClockText } from '../../weather/times';
import styles from '../planning.module.css';
import { routeStats } from '../routes/texts';
import type { CalculatedRoute, UserWaypoint } from '../routes/userRoute';
import { useUserRoutes } from '../routes/useUserRoutes';
import { DepartureField } from './DepartureField';
import { fuelEstimate } from './routeStats';
import { usePassagePlan } from './usePassagePlan';

const FUEL_SETTING = SETTINGS_STORAGE_KEYS.fuelLph;
const SLOWEST_KN = 1;
const FASTEST_KN = 20;

/** Distance, time and fuel of the active route. */
export function PassageSummary({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const language = useContentLanguage();
  const { plan } = usePassagePlan();
  const passage = usePassage();
  const polar = usePolarSelection(activePolar);
  const litresPerHour = typedNumber(useSetting(FUEL_SETTING)) ?? 0;
  if (!passage) return null;
  const { waypoints } = route;
  const { speedKn } = plan;
  const { legs, distanceNm, departureMs, arrivalMs, plannedHours } = passage;
  const hours = (arrivalMs - departureMs) / HOUR_MS;
  const isDetour = distanceNm > route.totalDistanceNm + 0.5;
  const hasPolarTime = polar !== null && plannedHours < hours;
  const fuel = fuelEstimate(litresPerHour, distanceNm, speedKn);
  const fuelFigure = {
    label: t(routeStats.fuelEstimate),
    value: fuel.litres.toFixed(0),
    unit: `L · ${fuel.gallons.toFixed(0)} gal`,
  };
  const changeFuel = (litres: number) => writeSetting(FUEL_SETTING, litres > 0 ? String(litres) : '');
  return (
    <>
      <Figures
        figures={[
          {
            label: t(isDetour ? routeStats.distanceRoundLand : routeStats.distance),
            value: distanceNm.toFixed(0),
            unit: 'nm',
          },
          {
            label: hasPolarTime
              ? t(routeStats.timeWithPolar, { polar: polar.name })
              : t(routeStats.estTime, { speed: speedKn }),
            value: formatEtaHours(hours),
          },
          ...(litresPerHour > 0 ? [fuelFigure] : []),
        ]}
      />
      <p className={styles.soft}>
        {t(routeStats.arrival)} <b>{dayAndClockText(arrivalMs, language)}</b>
        {hasPolarTime &&
          plannedHours > 0 &&
          `. ${t(routeStats.partlyPlanned, { hours: formatEtaHours(plannedHours), speed: speedKn })}`}
      </p>
      <Section title={t(routeStats.passage)}>
        <DepartureField />
        <div className={styles.fields}>
          <SpeedStepper speedKn={speedKn} label={t(polar ? routeStats.speedWithPolar : routeStats.speed)} />
          <NumberInput
            label={t(routeStats.fuelConsumption)}
            placeholder="0 L/h"
            suffix=" L/h"
            min={0}
            step={0.5}
            allowNegative={false}
            allowedDecimalSeparators={['.', ',']}
            value={litresPerHour || ''}
            onChange={(value) => changeFuel(Number(value) || 0)}
          />
        </div>
      </Section>
      {waypoints.length > 2 && <LegsList waypoints={waypoints} legsNm={legs.map((leg) => leg.distanceNm)} />}
    </>
  );
}

function SpeedStepper({ speedKn, label }: { speedKn: number; label: string }) {
  const t = useText();
  const step = (by: number) =>
    useUserRoutes
      .getState()
      .planPassage({ speedKn: Math.min(FASTEST_KN, Math.max(SLOWEST_KN, speedKn + by)) });
  return (
    <Input.Wrapper label={label} labelElement="div">
      <div className={styles.stepper}>
        <ActionIcon variant="default" size={36} aria-label={t(routeStats.slower)} onClick={() => step(-1)}>
          <Minus size={16} />
        </ActionIcon>
        <output>
          <b>{speedKn}</b> <span className={styles.soft}>kts</span>
        </output>
        <ActionIcon variant="default" size={36} aria-label={t(routeStats.faster)} onClick={() => step(1)}>
          <Plus size={16} />
        </ActionIcon>
      </div>
    </Input.Wrapper>
  );
}

function LegsList({ waypoints, legsNm }: { waypoints: readonly UserWaypoint[]; legsNm: readonly number[] }) {
  const t = useText();
  return (
    <Section title={t(routeStats.legsTitle)} note={`${waypoints.length - 1} ${t(routeStats.legs)}`}>
      <table className={styles.legs}>
        <tbody>
          {waypoints.slice(1).map((to, i) => {
            const from = waypoints[i] as UserWaypoint;
            return (
              <tr key={to.id}>
                <td>{`WPT ${i + 1} → ${i + 2}`}</td>
                <td className={styles.legName}>
                  {(from.name || to.name) && `${from.name || `WPT ${i + 1}`} – ${to.name || `WPT ${i + 2}`}`}
                </td>
                <td className={styles.legDistance}>
                  {legsNm[i]?.toFixed(0)}
                  <span className={styles.soft}> nm</span>
                </td>
              </tr>
            );
          })}
        </tbody>
      </table>
    </Section>
  );
}
