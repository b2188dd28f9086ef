/*
 * Draws a warning strip on the chart with one button that toggles the CPA/TCPA layer and another
 * that dismisses the notice. It holds no state and checks no condition, so whatever renders it
 * decides when it appears and goes.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { ChartNote } from '../../core/map/ChartNote';
import { toggleOverlay } from '../../core/session/overlays';
import { collision } from '../texts';
import { dismissNotice } from './unwatched';

/** Notice on the chart that ships are near and the collision watch is switched off. */
export function NoWatchNote() {
  const t = useText();
  // `toggleOverlay` flips the layer, so the button switches it on only if it is off when pressed.
  const action = (
    <Group gap="xs" wrap="nowrap">
      <Button onClick={() => toggleOverlay('showCPATCPA')}>{t(collision.switchOn)}</Button>
      <ActionIcon aria-label={t(common.close)} onClick={dismissNotice}>
        <X size={16} />
      </ActionIcon>
    </Group>
  );
  return (
    <ChartNote>
      <Notice strip signal="warn" title={t(collision.none)} action={action}>
        {t(collision.isOff)}
      </Notice>
    </ChartNote>
  );
}
