/*
 * Puts the daily sea level pictures on the map and answers a click on the water with the height
 * anomaly there and, if known, the current that goes with it. Three independent requests are made
 * for the same place and day. The anomaly alone decides what `ValueHere` shows; the two current
 * components only add a line below it.
 */
import type { CSSProperties } from 'react';
import { arrowTowards } from '../../../common/compass';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { useAnswer } from '../../core/net/useAnswer';
import { fromSpaceLayers } from '../texts';
import { FeatureValue, valuePath } from './copernicus';
import { DailyPictures } from './DailyPictures';
import { fromSpace as texts } from './fromSpaceTexts';
import { anomalyText, geostrophicCurrent, sshAnomalyColor } from './scales';
import { ValueHere } from './ValueHere';

const PRODUCT = 'copernicusSeaLevel';

/** Map layer: the sea surface height anomaly (SLA), as satellites measure it. */
export const SeaSurfaceHeightOverlay = () => (
  <DailyPictures
    product={PRODUCT}
    variable="sla"
    title={fromSpaceLayers.ssh}
    order={45}
    contentAt={(position, day) => (
      <HeightHere position={{ ...position, lng: foldLongitude(position.lng) }} day={day} />
    )}
  />
);

function HeightHere({ position, day }: { position: LatLng; day: string }) {
  const t = useText();
  const anomaly = useAnswer(PRODUCT, valuePath(PRODUCT, 'sla', day, position), FeatureValue);
  // East and north components in metres per second. While either is loading, has failed or has no
  // value, it counts as null and the anomaly is shown without a current.
  const eastAnswer = useAnswer(PRODUCT, valuePath(PRODUCT, 'ugos', day, position), FeatureValue);
  const northAnswer = useAnswer(PRODUCT, valuePath(PRODUCT, 'vgos', day, position), FeatureValue);
  const eastMps = eastAnswer.phase === 'ready' ? eastAnswer.value : null;
  const northMps = northAnswer.phase === 'ready' ? northAnswer.value : null;
  // Compared with null, not tested for truth, because 0 is a valid component. For example, 0.2
  // east and -0.2 north give about 0.55 knots towards 135°.
  const current = eastMps !== null && northMps !== null ? geostrophicCurrent(eastMps, northMps) : null;
  return (
    <ValueHere
      title={fromSpaceLayers.ssh}
      answer={anomaly}
      nothing={texts.sshNoData}
      position={position}
      day={day}
    >
      {(metres) => (
        <>
          <b className="scaled" style={{ '--scale': sshAnomalyColor(metres) } as CSSProperties}>
            {anomalyText(metres)}
          </b>{' '}
          SLA
          {current && (
            <div>
              {arrowTowards(current.towards)} {formatNumber(current.speedKn, 1)} kts {current.towards}°{' '}
              {t(texts.geostrophic)}
            </div>
          )}
        </>
      )}
    </ValueHere>
  );
}
