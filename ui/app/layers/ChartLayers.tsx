import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { type PartFailure, useFailureReason } from '../../core/kit/Boundary';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { ChartNote } from '../../core/map/ChartNote';
import { LayerOrder } from '../../core/map/useLayerGroup';
import { layers } from '../features';
import { Registered } from '../Registered';
import { map } from '../texts';
import { BrokenLayer } from './layerStates';

/** Renders all layers of the chart in their drawing order. */
export function ChartLayers() {
  return layers.map((layer, rank) => (
    <LayerOrder.Provider key={layer.id} value={rank + 1}>
      <Registered
        entry={layer}
        switchKey={layer.switch?.key}
        failed={layer.switch ? BrokenLayer : LayerFailed}
      />
    </LayerOrder.Provider>
  ));
}

/**
 * A notice on the chart for a failed layer without a switch. A layer with one shows its failure there, see
 * `BrokenLayer`.
 */
function LayerFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  return (
    <ChartNote>
      <Notice
        strip
        signal="danger"
        action={
          <Button size="compact-xs" onClick={failure.retry}>
            {t(common.tryAgain)}
          </Button>
        }
      >
        {t(map.layerFailed, { reason })}
      </Notice>
    </ChartNote>
  );
}
