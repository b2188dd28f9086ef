/*
 * Puts the daily chlorophyll pictures on the map and answers a click on the water with the
 * concentration there. `DailyPictures` finds the newest day and hands it to `contentAt` with the
 * clicked position; the section built there requests the one value for that place and day.
 * `ValueHere` handles the waiting, failed and empty cases, so colour, class and fishing hint are
 * worked out only for an actual number.
 */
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
/** Minimum chlorophyll, in mg/m³, of water in which fish gather. */
const FISH_FROM = 1;

/** Map layer: chlorophyll at the surface, a measure of plankton, as satellites see it. */
export const ChlorophyllOverlay = () => (
  <DailyPictures
    product={PRODUCT}
    variable="CHL"
    title={fromSpaceLayers.chlorophyll}
    order={46}
    contentAt={(position, day) => (
      <ChlorophyllHere position={{ ...position, lng: foldLongitude(position.lng) }} day={day} />
    )}
  />
);

function ChlorophyllHere({ position, day }: { position: LatLng; day: string }) {
  const t = useText();
  const answer = useAnswer(PRODUCT, valuePath(PRODUCT, 'CHL', day, position), FeatureValue);
  return (
    <ValueHere
      title={fromSpaceLayers.chlorophyll}
      answer={answer}
      nothing={texts.chlNoData}
      position={position}
      day={day}
    >
      {(value) => {
        // The class bounds are exclusive at the top and `FISH_FROM` is inclusive, so a value of
        // exactly 1 reads "1.0 mg/m³ · Productive" and also gets the fishing line.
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
