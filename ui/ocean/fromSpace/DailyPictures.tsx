import { type ReactNode, useMemo } from 'react';
import { TileLayer } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { type Text, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useWaterAnswer } from '../../core/map/waterPopup';
import type { AnswerState } from '../../core/net/answer';
import { useAnswer } from '../../core/net/useAnswer';
import { usePictureTiles } from '../usePictureTiles';
import { type CopernicusProduct, daysPath, NewestDay, picturesOf } from './copernicus';

/** The service is one or two days behind. */
const OLD_MS = 5 * DAY_MS;

interface DailyPicturesProps {
  product: CopernicusProduct;
  variable: string;
  title: Text;
  /** Its place among what is said of the water. */
  order: number;
  /** What a press on the water tells. */
  tell: (at: LatLng, day: string) => ReactNode;
}

/** The newest day's pictures from satellites, whose values stand in the popup of a press on the water. */
export function DailyPictures({ product, variable, title, order, tell }: DailyPicturesProps) {
  const answer = useAnswer(product, daysPath(product), NewestDay);
  const day = answer.phase === 'ready' ? answer.value : null;
  return day && <PicturesOfDay key={day} {...{ product, variable, title, order, tell, day }} />;
}

function PicturesOfDay({ product, variable, title, order, tell, day }: DailyPicturesProps & { day: string }) {
  const t = useText();
  const now = useNow(DAY_MS);
  const came = useMemo((): AnswerState => {
    const fetchedAt = Date.parse(day);
    return { phase: 'ready', fetchedAt, isOld: now - fetchedAt > OLD_MS };
  }, [day, now]);
  const { round, eventHandlers } = usePictureTiles(came);
  useWaterAnswer(order, (at) => ({ title: t(title), content: tell(at, day) }));
  return (
    <TileLayer
      key={round}
      url={picturesOf(product, variable, day)}
      opacity={0.55}
      attribution={`&copy; <a href="https://marine.copernicus.eu">Copernicus Marine</a> — ${t(title)}`}
      eventHandlers={eventHandlers}
    />
  );
}
