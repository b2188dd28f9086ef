import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { showTab } from '../../core/session/useSidebar';
import { polars as texts } from '../texts';
import { isTypicalBoat } from './builtinPolars';

interface PolarNoteProps {
  name: string;
  /** The polar's table of speeds as a string, from `speedsKey`. It tells whether the polar is a built-in one. */
  speeds: string;
}

/**
 * Names the polar that the figures beside it were computed with. If it is only a typical boat's, a button leads to the
 * selector.
 */
export function PolarNote({ name, speeds }: PolarNoteProps) {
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
