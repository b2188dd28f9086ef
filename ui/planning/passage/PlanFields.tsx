import { Input } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import styles from '../planning.module.css';
import { departure } from '../routes/routeTexts';
import { DepartureField } from './DepartureField';
import { SpeedField } from './SpeedField';

/** When the active route is sailed, and how fast. Under way only the speed is left to plan. */
export function PlanFields({ isUnderWay = false }: { isUnderWay?: boolean }) {
  const t = useText();
  return (
    <div className={styles.plan}>
      {!isUnderWay && (
        <Input.Wrapper label={t(departure.title)} labelElement="div">
          <DepartureField />
        </Input.Wrapper>
      )}
      <SpeedField />
    </div>
  );
}
