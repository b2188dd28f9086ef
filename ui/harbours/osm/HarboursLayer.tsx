import { Anchor, LifeBuoy, MapPin, Sailboat, Ship } from 'lucide-react';
import { memo, useCallback, useEffect, useMemo, useState } from 'react';
import type { CardPlace } from '../../core/feature';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { AboutPlace, FirstAboutPlace } from '../../core/map/places/AboutPlace';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { useRestingView } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import { useAnswer } from '../../core/net/useAnswer';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../card/card.module.css';
import { commaSeparated, contactRows } from '../card/contactRows';
import { type FactRow, FactRows } from '../card/FactRows';
import { PlaceHeader } from '../card/PlaceHeader';
import { harbourFacts as facts, harbourServices, harbourTypes } from '../harbourTexts';
import { layers } from '../texts';
import { harboursQuery, squaresIn } from './harbourSquares';
import { type HarbourType, harbourName, type OsmHarbour, OsmHarbours } from './osmHarbour';
import { PortGuide } from './PortGuide';
import { noteHarboursLoaded } from './useHarbourRecord';

const MIN_ZOOM = 11;
/** Debounce after the last move of the chart. */
const REST_MS = 400;

const TABLE: PlaceTable<NamedHarbour> = {
  title: layers.harbours,
  kinds: {
    marina: { label: harbourTypes.marina, colour: '#60a5fa', icon: Sailboat },
    anchorage: { label: harbourTypes.anchorage, colour: '#4ade80', icon: Anchor },
    harbour: { label: harbourTypes.harbour, colour: '#fb923c', icon: Ship },
    small_craft_facility: { label: harbourTypes.small_craft_facility, colour: '#a78bfa', icon: LifeBuoy },
    other: { label: harbourTypes.other, colour: '#94a3b8', icon: MapPin },
  } satisfies Record<HarbourType, unknown>,
  minZoom: MIN_ZOOM,
  sizePx: (zoom) => (zoom <= 12 ? 36 : zoom <= 14 ? 42 : 48),
  label: ({ name }) => name || null,
};

const CARD_KINDS: Partial<Record<HarbourType, CardPlace['kind']>> = {
  harbour: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
};

/**
 * A harbour whose `name` has the local name in brackets: "Piraeus (Πειραιάς)". Waypoints get `readable`, the name without the
 * brackets, because many plotters can't show other scripts.
 */
interface NamedHarbour extends OsmHarbour {
  readable: string;
}

function addToRoute({ readable, lat, lng }: NamedHarbour) {
  useUserRoutes.getState().addNamedWaypoint(readable || 'Port', lat, lng);
}

type BySquare = Readonly<Record<string, readonly OsmHarbour[]>>;

/**
 * Draws the harbours of OpenStreetMap. When the chart comes to rest, they are fetched in squares of one degree, and stay
 * cached.
 */
export const HarboursLayer = memo(() => {
  const t = useText();
  const language = useContentLanguage();
  const view = useRestingView(REST_MS);
  useZoomNote(t(layers.harbours), view.zoom < MIN_ZOOM);
  const squares = useMemo(() => (view.zoom >= MIN_ZOOM ? squaresIn(view) : []), [view]);
  const [bySquare, setBySquare] = useState<BySquare>({});
  const keep = useCallback((square: string, harbours: readonly OsmHarbour[]) => {
    setBySquare((loaded) => ({ ...loaded, [square]: harbours }));
    noteHarboursLoaded();
  }, []);
  const harbours = useMemo(() => {
    // By id, because a harbour on the edge of two squares is in both.
    const byId = new Map(
      Object.values(bySquare)
        .flat()
        .map((harbour) => [harbour.id, harbour]),
    );
    return [...byId.values()].map((harbour): NamedHarbour => {
      const { readable, full } = harbourName(harbour, language);
      return { ...harbour, name: full, readable };
    });
  }, [bySquare, language]);
  return (
    <>
      {squares.map((square) => (
        <Square key={square} square={square} onHarbours={keep} />
      ))}
      <PlacesLayer table={TABLE} places={harbours} addToRoute={addToRoute}>
        {(harbour) => <HarbourCard harbour={harbour} />}
      </PlacesLayer>
    </>
  );
});

interface SquareProps {
  square: string;
  onHarbours: (square: string, harbours: readonly OsmHarbour[]) => void;
}

/** Renders nothing: fetches the harbours of one square, and reports the load state at the layer's switch. */
function Square({ square, onHarbours }: SquareProps) {
  const t = useText();
  const answer = useAnswer('overpass', harboursQuery(square), OsmHarbours, t(layers.noHarbours));
  const harbours = answer.phase === 'ready' ? answer.value : null;
  useEffect(() => {
    if (harbours) onHarbours(square, harbours);
  }, [square, harbours, onHarbours]);
  return null;
}

const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

function HarbourCard({ harbour }: { harbour: OsmHarbour }) {
  const t = useText();
  const language = useContentLanguage();
  const { lat, lng, name, kind, category, depth, capacity, services, description } = harbour;
  const rows: FactRow[] = [
    [facts.category, category && capitalised(commaSeparated(category.replaceAll('_', ' ')))],
    ...contactRows(harbour, t),
    [facts.depth, depth !== null && `${formatNumber(depth, undefined, language)} m`],
    [facts.capacity, capacity !== null && t(facts.berths, { count: capacity })],
    [facts.operator, harbour.operator],
    [facts.hours, harbour.openingHours],
    [facts.services, services.map((service) => t(harbourServices[service])).join(' · ')],
  ];
  const isBare = !description && rows.every(([, value]) => !value);
  const cardPlace = { lat, lng, name: name || t(harbourTypes[kind]), kind: CARD_KINDS[kind] ?? 'other' };
  return (
    <>
      <PlaceHeader position={harbour} />
      <FirstAboutPlace place={cardPlace} />
      <FactRows rows={rows} />
      {description && <div className={styles.notes}>{description}</div>}
      {isBare && <div className={kit.note}>{t(facts.none)}</div>}
      <AboutPlace place={cardPlace} />
      <PortGuide harbour={harbour} />
      <div className={kit.note}>© OpenStreetMap contributors</div>
    </>
  );
}
