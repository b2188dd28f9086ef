import {
  Anchor,
  Fence,
  Landmark,
  Lock,
  MapPin,
  Sailboat,
  Ship,
  Slash,
  TriangleAlert,
  Waves,
} from 'lucide-react';
import { memo } from 'react';
import type { CardPlace } from '../../core/feature';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Chip } from '../../core/kit/signals';
import { AboutPlace } from '../../core/map/places/AboutPlace';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../card/card.module.css';
import { contactRows } from '../card/contactRows';
import { FactRows } from '../card/FactRows';
import { markerSizePx } from '../card/markerSize';
import { useTellNone } from '../card/useTellNone';
import { Where } from '../card/Where';
import { communityTypes, harbourServices, communityPoints as texts } from '../harbourTexts';
import { layers } from '../texts';
import {
  type ActiveCaptainPoi,
  type ActiveCaptainSummary,
  getActiveCaptainSummary,
  useCommunityPoints,
} from './activeCaptain';
import { useHasCommunityPoints } from './useHasCommunityPoints';

/** Zoom from which they are shown. */
const FROM_ZOOM = 8;

const TABLE: PlaceTable<ActiveCaptainPoi> = {
  title: layers.community,
  kinds: {
    Marina: { label: communityTypes.Marina, colour: '#60a5fa', icon: Sailboat },
    Anchorage: { label: communityTypes.Anchorage, colour: '#4ade80', icon: Anchor },
    Hazard: { label: communityTypes.Hazard, colour: '#f87171', icon: TriangleAlert },
    Business: { label: communityTypes.Business, colour: '#fbbf24', icon: MapPin },
    BoatRamp: { label: communityTypes.BoatRamp, colour: '#a78bfa', icon: Slash },
    Inlet: { label: communityTypes.Inlet, colour: '#38bdf8', icon: Waves },
    Bridge: { label: communityTypes.Bridge, colour: '#fb923c', icon: Landmark },
    Lock: { label: communityTypes.Lock, colour: '#e879f9', icon: Lock },
    Ferry: { label: communityTypes.Ferry, colour: '#2dd4bf', icon: Ship },
    Dam: { label: communityTypes.Dam, colour: '#f472b6', icon: Fence },
  },
  minZoom: FROM_ZOOM,
  atMost: (zoom) => (zoom < 10 ? 200 : zoom < 12 ? 500 : zoom < 14 ? 1500 : 3000),
  sizePx: markerSizePx,
  facts: ({ rating }) => (rating > 0 ? [`★ ${formatNumber(rating, 1)}`] : []),
};

const CARD_KINDS: Readonly<Record<string, CardPlace['kind']>> = { Marina: 'marina', Anchorage: 'anchorage' };

const addToRoute = ({ name, lat, lng }: ActiveCaptainPoi) =>
  useUserRoutes.getState().addNamedWaypoint(name, lat, lng);

/** Marinas, anchorages, hazards and more that a community of sailors has collected. */
export const ActiveCaptainLayer = memo(() => {
  useHasCommunityPoints();
  const pois = useCommunityPoints((s) => s.pois);
  useTellNone(pois, FROM_ZOOM, layers.communityNone);
  return (
    <PlacesLayer table={TABLE} places={pois} addToRoute={addToRoute}>
      {(poi) => <CommunityCard poi={poi} />}
    </PlacesLayer>
  );
});

/** What a point offers, in a few words. */
function offers(t: TextLookup, { fuel, amenity, dockage, mooring }: ActiveCaptainSummary): string[] {
  const yes = (answers: Readonly<Record<string, unknown>>, names: Record<string, string>) =>
    Object.entries(names).flatMap(([field, name]) => (answers[field] === 'Yes' ? [name] : []));
  return [
    ...yes(fuel, { diesel: t(texts.diesel), gas: t(texts.gas), electric: t(texts.electric) }),
    ...yes(amenity, {
      wifi: t(harbourServices.wifi),
      shower: t(harbourServices.showers),
      laundry: t(harbourServices.laundry),
      restaurant: t(texts.restaurant),
      water: t(harbourServices.water),
    }),
    ...(dockage.total ? [t(texts.slips, { count: dockage.total })] : []),
    ...(mooring.total ? [t(texts.moorings, { count: mooring.total })] : []),
  ];
}

function CommunityCard({ poi }: { poi: ActiveCaptainPoi }) {
  const t = useText();
  const summaries = useCommunityPoints();
  const { id, lat, lng, name, type, rating, reviewCount, isDanger } = poi;
  const summary = getActiveCaptainSummary(summaries, id);
  const contact = summary?.contact;
  return (
    <>
      <Where at={poi}>{!(type in TABLE.kinds) && type}</Where>
      <FactRows
        rows={[
          [texts.rating, rating > 0 && `★ ${formatNumber(rating, 1)} (${reviewCount})`],
          ...contactRows({ ...contact, vhf: contact?.vhfChannel }, t),
        ]}
      />
      {summary && (
        <div className={styles.chips}>
          {offers(t, summary).map((offer) => (
            <Chip key={offer}>{offer}</Chip>
          ))}
        </div>
      )}
      {!isDanger && <AboutPlace place={{ lat, lng, name, kind: CARD_KINDS[type] ?? 'other' }} />}
      <div className={styles.soft}>{t(texts.source)}</div>
    </>
  );
}
