import type { CSSProperties } from 'react';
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

/** How far the sea stands above or below its usual height. */
export const SeaSurfaceHeightOverlay = () => (
  <DailyPictures
    product={PRODUCT}
    variable="sla"
    title={fromSpaceLayers.ssh}
    order={45}
    tell={(at, day) => <HeightHere at={{ ...at, lng: foldLongitude(at.lng) }} day={day} />}
  />
);

function HeightHere({ at, day }: { at: LatLng; day: string }) {
  const t = useText();
  const anomaly = useAnswer(PRODUCT, valuePath(PRODUCT, 'sla', day, at), FeatureValue);
  const eastwards = useAnswer(PRODUCT, valuePath(PRODUCT, 'ugos', day, at), FeatureValue);
  const northwards = useAnswer(PRODUCT, valuePath(PRODUCT, 'vgos', day, at), FeatureValue);
  const [east, north] = [eastwards, northwards].map((one) => (one.phase === 'ready' ? one.value : null));
  const current = east != null && north != null ? geostrophicCurrent(east, north) : null;
  return (
    <ValueHere title={fromSpaceLayers.ssh} answer={anomaly} nothing={texts.sshNoData} at={at} day={day}>
      {(metres) => (
        <>
          <b className="scaled" style={{ '--scale': sshAnomalyColor(metres) } as CSSProperties}>
            {anomalyText(metres)}
          </b>{' '}
          SLA
          {current && (
            <div>
              ↗ {formatNumber(current.speedKn, 1)} kn {current.towards}° {t(texts.geostrophic)}
            </div>
          )}
        </>
      )}
    </ValueHere>
  );
}
