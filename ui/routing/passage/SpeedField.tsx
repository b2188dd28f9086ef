import { ActionIcon, Input } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import styles from '../../planning/planning.module.css';
import { routeStats } from '../../planning/routes/routeTexts';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';

const MIN_KN = 1;
const MAX_KN = 50; // a fast motorboat's

/** Sets the planned speed of the active route. With a polar, that speed is used only where there is no forecast. */
export function SpeedField() {
  const t = useText();
  const { speedKn } = usePassagePlan().plan;
  const hasPolar = usePolarSelection((s) => activePolar(s) !== null);
  const step = (changeKn: number) =>
    useUserRoutes.getState().planPassage({ speedKn: Math.min(MAX_KN, Math.max(MIN_KN, speedKn + changeKn)) });
  return (
    <Input.Wrapper label={t(hasPolar ? routeStats.speedWithPolar : routeStats.speed)} labelElement="div">
      <div className={styles.stepper}>
        <ActionIcon variant="default" size={36} aria-label={t(routeStats.slower)} onClick={() => step(-1)}>
          <Minus size={16} />
        </ActionIcon>
        <output>
          <b>{speedKn}</b> <span className={kit.soft}>kts</span>
        </output>
        <ActionIcon variant="default" size={36} aria-label={t(routeStats.faster)} onClick={() => step(1)}>
          <Plus size={16} />
        </ActionIcon>
      </div>
    </Input.Wrapper>
  );
}
