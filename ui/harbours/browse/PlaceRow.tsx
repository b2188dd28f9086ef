import { Locate } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import type { Place, PlaceKind } from '../../core/map/places/place';
import { setOverlay } from '../../core/session/overlays';
import { flyTo } from '../../core/session/useFlyTo';
import { place as placeTexts, browser as texts } from '../harbourTexts';
import { isBehindBar } from '../pilot/isBehindBar';
import styles from './browse.module.css';
import { distanceText } from './placeOrders';

/** Height of a row. `Browser` needs it to render only the rows in view. */
export const ROW_PX = 48;
const PLACE_ZOOM = 13;
/** The community's kinds begin with a capital letter. */
const HARBOUR_KIND = /^(port|marina|anchorage)$/i;

/** Moves the chart to a place and switches on the layer that draws it. */
export function flyToPlace({ lat, lng }: LatLng, layer: string) {
  setOverlay(layer, true);
  flyTo(lat, lng, PLACE_ZOOM);
}

interface PlaceRowProps {
  place: Place;
  kind: PlaceKind | undefined;
  /** Switch key of the chart layer that draws the place. */
  layer: string;
  /** Shows the distance from this position. */
  from?: LatLng | null;
  onOpen: () => void;
  /** Shown below the name, after the kind of place. */
  children?: ReactNode;
}

/** A place in a list: icon, name and distance, with a button that shows it on the chart. */
export function PlaceRow({ place, kind, layer, from, onOpen, children }: PlaceRowProps) {
  const t = useText();
  const { name, lat, lng } = place;
  const Icon = kind?.icon;
  const label = kind ? t(kind.label) : place.kind;
  return (
    <div className={styles.row} style={{ height: ROW_PX }}>
      <Row
        actions={
          <IconButton
            icon={Locate}
            label={t(texts.flyTo, { name: name || label })}
            onClick={() => flyToPlace(place, layer)}
          />
        }
      >
        <RowButton onClick={onOpen}>
          {Icon && (
            <span className="scaled" style={{ '--scale': kind.colour } as CSSProperties}>
              <Icon size={16} />
            </span>
          )}
          <span className={styles.lines}>
            <span>{name || label}</span>
            <small className={kit.note}>
              {name && label}
              {HARBOUR_KIND.test(place.kind) && isBehindBar(place) && <> · {t(placeTexts.breaks)}</>}
              {children && <> · {children}</>}
            </small>
          </span>
          {from && (
            <span className={kit.note}>
              {distanceText(haversineNm(from.lat, from.lng, lat, lng), formatNumber)}
            </span>
          )}
        </RowButton>
      </Row>
    </div>
  );
}
