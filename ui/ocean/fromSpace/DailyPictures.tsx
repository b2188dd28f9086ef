import { type ReactNode, useMemo } from 'react';
import { TileLayer } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { type Text, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useWaterSection } from '../../core/map/waterPopup';
import type { AnswerState } from '../../core/net/answer';
import { useAnswer } from '../../core/net/useAnswer';
import { useTileLoadState } from '../useTileLoadState';
import { type CopernicusProduct, capabilitiesPath, NewestDay, tileUrlTemplate } from './copernicus';

/** Age from which images count as old. New ones are published after one or two days. */
const MAX_AGE_MS = 5 * DAY_MS;

interface DailyPicturesProps {
  product: CopernicusProduct;
  variable: string;
  title: Text;
  /** Position of the layer's section in the popup that a click on the water opens. */
  order: number;
  /** Content of that section. */
  contentAt: (position: LatLng, day: string) => ReactNode;
}

/** Map layer: satellite images of the newest day. A click on the water shows the value there. */
export function DailyPictures(props: DailyPicturesProps) {
  const answer = useAnswer(props.product, capabilitiesPath(props.product), NewestDay);
  const day = answer.phase === 'ready' ? answer.value : null;
  return day && <PicturesOfDay key={day} {...props} day={day} />;
}

function PicturesOfDay({
  product,
  variable,
  title,
  order,
  contentAt,
  day,
}: DailyPicturesProps & { day: string }) {
  const t = useText();
  const now = useNow(DAY_MS);
  const stateWhenLoaded = useMemo((): AnswerState => {
    const fetchedAt = Date.parse(day);
    return { phase: 'ready', fetchedAt, isOld: now - fetchedAt > MAX_AGE_MS };
  }, [day, now]);
  const { attempt, eventHandlers } = useTileLoadState(stateWhenLoaded);
  useWaterSection(order, (position) => ({ title: t(title), content: contentAt(position, day) }));
  return (
    <TileLayer
      key={attempt}
      url={tileUrlTemplate(product, variable, day)}
      opacity={0.55}
      attribution={`&copy; <a href="https://marine.copernicus.eu">Copernicus Marine</a> — ${t(title)}`}
      eventHandlers={eventHandlers}
    />
  );
}
