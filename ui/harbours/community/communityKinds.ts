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
import type { CardPlace } from '../../core/feature';
import type { PlaceKinds } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { communityTypes } from '../harbourTexts';
import type { ActiveCaptainPoi } from './activeCaptain';

/** Label, colour and icon of each type of community point: a place from ActiveCaptain, to which boaters contribute. */
export const COMMUNITY_KINDS: PlaceKinds = {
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
};

const CARD_KINDS: Readonly<Record<string, CardPlace['kind']>> = { Marina: 'marina', Anchorage: 'anchorage' };

/** Converts a community point to the form that `<AboutPlace>` takes. */
export const cardPlaceOf = ({ lat, lng, name, type }: ActiveCaptainPoi): CardPlace => ({
  lat,
  lng,
  name,
  kind: CARD_KINDS[type] ?? 'other',
});

/** Appends a community point to the active route. */
export const addCommunityPoint = ({ name, lat, lng }: ActiveCaptainPoi) =>
  useUserRoutes.getState().addNamedWaypoint(name, lat, lng);
