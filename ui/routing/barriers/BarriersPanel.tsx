/*
 * Lists the zones of the `useBarriers` store with a switch and a delete button each, and starts,
 * finishes or cancels the drawing of a new one. The corners themselves are clicked on the chart:
 * they reach this panel through `drawn`, whose length feeds the hint and unlocks the finish button
 * at three. Zones have no id, so a row's position is its key, the argument of the actions and,
 * plus one, its number.
 */
import { Button, Switch } from '@mantine/core';
import { Trash2 } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import styles from '../routing.module.css';
import { barriers as texts } from './texts';
import { useBarriers } from './useBarriers';

/** The list of forbidden zones, with a button to draw another on the chart. */
export function BarriersPanel() {
  const t = useText();
  const barriers = useBarriers((s) => s.barriers);
  const drawn = useBarriers((s) => s.drawn);
  // Read without subscribing, which is enough because the actions don't change. Only `barriers`
  // and `drawn` have to cause a new render.
  const { startDrawing, finishDrawing, cancelDrawing, toggleBarrier, deleteBarrier } = useBarriers.getState();
  return (
    <div className={styles.stack}>
      {barriers.length === 0 && !drawn && <span className={kit.note}>{t(texts.none)}</span>}
      <div>
        {barriers.map(({ enabled }, i) => (
          <Row
            key={i}
            actions={
              <IconButton
                icon={Trash2}
                label={t(texts.delete, { number: i + 1 })}
                onClick={() => deleteBarrier(i)}
              />
            }
          >
            <Switch
              checked={enabled}
              aria-label={t(texts.toggle, { number: i + 1 })}
              label={t(texts.zone, { number: i + 1 })}
              onChange={() => toggleBarrier(i)}
            />
          </Row>
        ))}
      </div>
      {drawn ? (
        <>
          <span role="status">{t(texts.drawHint, { count: drawn.length })}</span>
          <div className={styles.chips}>
            <Button variant="filled" disabled={drawn.length < 3} onClick={finishDrawing}>
              {t(texts.finish)}
            </Button>
            <Button onClick={cancelDrawing}>{t(texts.cancel)}</Button>
          </div>
        </>
      ) : (
        <Button variant="filled" onClick={startDrawing}>
          {t(texts.new)}
        </Button>
      )}
    </div>
  );
}
