import type { CSSProperties } from 'react';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { useAnswer } from '../../core/net/useAnswer';
import { fromSpaceLayers } from '../texts';
import { FeatureValue, valuePath } from './copernicus';
import { DailyPictures } from './DailyPictures';
import { fromSpace as texts } from './fromSpaceTexts';
import { chlorophyllText, productivityOf } from './scales';
import { ValueHere } from './ValueHere';

const PRODUCT = 'copernicusChlorophyll';
/** Chlorophyll in mg/m³ from which fish gather. */
const FISH_FROM = 1;

/** Map layer: chlorophyll at the surface, a measure of plankton, as satellites see it. */
export const ChlorophyllOverlay = () => (
  <DailyPictures
    product={PRODUCT}
    variable="CHL"
    title={fromSpaceLayers.chlorophyll}
    order={46}
    contentAt={(at, day) => <ChlorophyllHere at={{ ...at, lng: foldLongitude(at.lng) }} day={day} />}
  />
);

function ChlorophyllHere({ at, day }: { at: LatLng; day: string }) {
  const t = useText();
  const answer = useAnswer(PRODUCT, valuePath(PRODUCT, 'CHL', day, at), FeatureValue);
  return (
    <ValueHere
      title={fromSpaceLayers.chlorophyll}
      answer={answer}
      nothing={texts.chlNoData}
      at={at}
      day={day}
    >
      {(value) => {
        const { colour, label } = productivityOf(value);
        return (
          <>
            <b className="scaled" style={{ '--scale': colour } as CSSProperties}>
              {chlorophyllText(value)} mg/m³ · {t(label)}
            </b>
            {value >= FISH_FROM && <div>{t(texts.chlFishZone)}</div>}
          </>
        );
      }}
    </ValueHere>
  );
}
