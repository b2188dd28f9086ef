import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { showTab } from '../../core/session/useSidebar';
import { polars as texts } from '../texts';
import { isTypicalBoat } from './builtinPolars';

interface ReckonedBoatProps {
  name: string;
  /** Her `speedsKey`. */
  speeds: string;
}

/** Says whose polar figures stand on: a typical boat's lead to the selector. */
export function ReckonedBoat({ name, speeds }: ReckonedBoatProps) {
  const t = useText();
  return (
    <p className={kit.note} style={{ margin: 0 }}>
      {t(texts.reckonedWith)} <b>{name}</b>
      {isTypicalBoat(speeds) && (
        <>
          {', '}
          {t(texts.typical)}.{' '}
          <Button size="xs" onClick={() => showTab('route/route')}>
            {t(texts.chooseYours)}
          </Button>
        </>
      )}
    </p>
  );
}
