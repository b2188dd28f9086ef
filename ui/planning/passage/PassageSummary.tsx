import { ActionIcon, Input, NumberInput } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { DateField } from '../../core/kit/DateField';
import { Figures } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { SETTINGS_STORAGE_KEYS, typedNumber, useSetting, writeSetting } from '../../core/settings/settings';
import styles from '../planning.module.css';
import { routeStats } from '../routes/texts';
import type { CalculatedRoute, UserWaypoint } from '../routes/userRoute';
import { fuelEstimate, passageTime } from './routeStats';
import { changePassage, usePassagePlan } from './usePassagePlan';
import { useSailedLegsNm } from './useSailedLegsNm';

const FUEL_SETTING = SETTINGS_STORAGE_KEYS.fuelLph;
const SLOWEST_KN = 1;
const FASTEST_KN = 20;

/** Distance, time and fuel of the active route. */
export function PassageSummary({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const passage = usePassagePlan();
  const legsNm = useSailedLegsNm(route.waypoints);
  const litresPerHour = typedNumber(useSetting(FUEL_SETTING)) ?? 0;
  const { waypoints } = route;
  const totalDistanceNm = legsNm.reduce((sum, nm) => sum + nm, 0);
  const isDetour = totalDistanceNm > route.totalDistanceNm + 0.5;
  const { speedKn } = passage;
  const time = passageTime(totalDistanceNm / (speedKn * 24));
  const fuel = fuelEstimate(litresPerHour, totalDistanceNm, speedKn);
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
            value: totalDistanceNm.toFixed(0),
            unit: 'nm',
          },
          {
            label: t(routeStats.estTime, { speed: speedKn }),
            value: time.value,
            unit: t(routeStats[time.unit]),
          },
          ...(litresPerHour > 0 ? [fuelFigure] : []),
        ]}
      />
      <div style={{ height: 12 }} />
      <Section title={t(routeStats.passage)}>
        <div className={styles.fields}>
          <DateField
            label={t(routeStats.departure)}
            value={passage.departure}
            onChange={(departure) => changePassage({ departure })}
          />
          <SpeedStepper speedKn={speedKn} />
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
      {waypoints.length > 2 && <LegsList waypoints={waypoints} legsNm={legsNm} />}
    </>
  );
}

function SpeedStepper({ speedKn }: { speedKn: number }) {
  const t = useText();
  const step = (by: number) =>
    changePassage({ speedKn: Math.min(FASTEST_KN, Math.max(SLOWEST_KN, speedKn + by)) });
  return (
    <Input.Wrapper label={t(routeStats.speed)} labelElement="div">
      <div className={styles.stepper}>
        <ActionIcon variant="default" size={36} aria-label={t(routeStats.slower)} onClick={() => step(-1)}>
          <Minus size={16} />
        </ActionIcon>
        <output>
          <b>{speedKn}</b> <span className={styles.soft}>kt</span>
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
