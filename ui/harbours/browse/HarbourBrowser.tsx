/*
 * Shows the built-in places and the sailor's own as a list, or in its place the page of an open
 * harbour or town. The store of open places decides which, and both the list and the pages get the
 * same `places`, merged once from the two sources. Below the list, typed text also leads to
 * related places from a semantic search and, if it is a question, to an answer by the language
 * model. That answer draws on the first matches and related places, so it depends on what the list
 * has found.
 */
import { useDebouncedValue } from '@mantine/hooks';
import { type ReactNode, useMemo } from 'react';
import { type ContentLanguage, useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { Browser } from '../../core/kit/Browser';
import type { Filter, Order } from '../../core/kit/browsing';
import { Section } from '../../core/kit/Panel';
import { countryNames } from '../card/countryNames';
import { useEnrichments } from '../enrich/useEnrichments';
import { poiTypes, browser as texts } from '../harbourTexts';
import { useUserPOIs } from '../own/useUserPOIs';
import { PilotCard } from '../pilot/PilotCard';
import { addPilotPlace, cardPlaceOf, type PilotPlace, pilotPlaces } from '../pilot/pilotPlaces';
import { POI_KINDS } from '../pilot/poiKinds';
import { GUIDE_AREAS, GUIDE_ZONES } from '../pilot/sailingGuides';
import { currentPoiId } from '../pilot/seaSeekPois';
import { ownPlaces } from '../texts';
import { partOfCountry } from './coasts';
import { semanticSearchPOIs, wordsFor } from './harbourSearch';
import { closePlace, openHarbour, useOpenPlaces } from './openPlaces';
import { PlacePage } from './PlacePage';
import { PlaceRow, ROW_PX } from './PlaceRow';
import { byDistance, enrichedOrder } from './placeOrders';
import { answerRequest, isQuestionQuery } from './questions';
import { TownPage } from './TownPage';
import { useCoarseBoatPosition } from './useCoarseBoatPosition';

/** Switch of the chart layer with the same places. */
const LAYER = 'showSeaSeek';

/**
 * Guide areas by their slug, for the sea filter, which has to get from a place's `sourceGuide` to
 * its zone.
 */
const zoneOf = new Map(GUIDE_AREAS.map(({ slug, zone }) => [slug, zone]));

/** The country and, if known, the part of it: "Spain, Galicia". For the sailor's own places a text that says so. */
function coastName(place: PilotPlace, t: TextLookup, language: ContentLanguage): string {
  // A place without a country counts as the sailor's own. Otherwise the name of the country is
  // used, or the raw value if there is none, with the part of the coast after a comma where one is
  // found.
  const { country } = place;
  if (!country) return t(ownPlaces.own);
  const name = countryNames(language).of(country) ?? country;
  const part = partOfCountry(place, country);
  return part ? `${name}, ${t(part)}` : name;
}

function filtersIn(t: TextLookup, language: ContentLanguage): Filter<PilotPlace>[] {
  return [
    {
      id: 'zone',
      label: t(texts.sea),
      isMenu: true,
      options: Object.entries(GUIDE_ZONES).map(([id, { label, labelFr }]) => ({
        id,
        label: language === 'fr' ? labelFr : label,
      })),
      // A place whose guide isn't among the areas gets an empty zone and so belongs to none of the
      // options.
      optionOf: ({ sourceGuide }) => zoneOf.get(sourceGuide) ?? '',
    },
    {
      id: 'kind',
      label: t(texts.kind),
      options: Object.entries(POI_KINDS).map(([id, { label, colour }]) => ({ id, label: t(label), colour })),
      optionOf: ({ kind }) => kind,
    },
  ];
}

/** The sidebar's list of built-in places and the sailor's own, or the page of the one that is open. */
export function HarbourBrowser() {
  const userPOIs = useUserPOIs((s) => s.userPOIs);
  const language = useContentLanguage();
  // Kept until the sailor's places or the language change, because the lists and lookups below are
  // memoised on the identity of this array.
  const places = useMemo(() => pilotPlaces(userPOIs, language), [userPOIs, language]);
  const openPlace = useOpenPlaces((s) => s.harbour);
  // The open place is either an id, as a string, or a town as an object. A town isn't looked up
  // among the places, so it is handled first.
  if (openPlace && typeof openPlace !== 'string')
    return (
      <TownPage key={`${openPlace.name} ${openPlace.lat}`} town={openPlace} harbours={places} layer={LAYER} />
    );
  // The stored id passes through `currentPoiId` before it is compared. If no place has the result,
  // the list is shown.
  const open = openPlace && places.find(({ id }) => id === currentPoiId(openPlace));
  return open ? <HarbourPage key={open.id} place={open} places={places} /> : <HarbourList places={places} />;
}

function HarbourList({ places }: { places: readonly PilotPlace[] }) {
  const t = useText();
  const language = useContentLanguage();
  const from = useCoarseBoatPosition();
  const augmentations = useEnrichments((s) => s.augmentations); // the language model's texts about places
  const list = useMemo(() => {
    // Names the coast of each place once, since sorting and grouping ask for it again and again.
    // The map is rebuilt with the language, as the names are translated.
    const coasts = new Map(places.map((place) => [place, coastName(place, t, language)]));
    const coastOf = (place: PilotPlace) => coasts.get(place) ?? '';
    const { compare } = new Intl.Collator(language);
    const byName = (a: PilotPlace, b: PilotPlace) => compare(a.name, b.name);
    const kindOf = ({ type }: PilotPlace) => t(poiTypes[type]);
    const orders: Order<PilotPlace>[] = [
      {
        id: 'coast',
        label: t(texts.byCoast),
        // Sorts by the same text that `group` returns, so places of one coast stand together, by
        // name within it.
        compare: (a, b) => compare(coastOf(a), coastOf(b)) || byName(a, b),
        group: coastOf,
      },
      { id: 'name', label: 'A-Z', compare: byName },
      {
        id: 'kind',
        label: t(texts.kind),
        compare: (a, b) => compare(kindOf(a), kindOf(b)) || byName(a, b),
        group: kindOf,
      },
      ...enrichedOrder(augmentations, byName, t),
      ...(from ? [{ id: 'near', label: t(texts.nearest), compare: byDistance<PilotPlace>(from) }] : []),
    ];
    // The search text comes from `wordsFor`, so typed words can match more than the name shown.
    return { items: places, filters: filtersIn(t, language), orders, searchText: wordsFor };
  }, [places, t, language, from, augmentations]);
  // Shared by the list and the related places below it, so that both look alike and open a place
  // in the same way.
  const row = (place: PilotPlace) => (
    <PlaceRow
      key={place.id}
      place={place}
      kind={POI_KINDS[place.type]}
      layer={LAYER}
      from={from}
      onOpen={() => openHarbour(place.id)}
    >
      {coastName(place, t, language)}
    </PlaceRow>
  );
  return (
    <Browser
      id="harbours"
      placeholder={t(texts.searchHarbours)}
      emptyText={t(texts.noHarbours)}
      rowPx={ROW_PX}
      row={row}
      below={(text, matches) => <Related text={text} matches={matches} places={places} row={row} />}
      {...list}
    />
  );
}

const MAX_RELATED = 8;
const MAX_SOURCES = 5;
/** Debounce before a typed question is sent to the language model. */
const SEMANTIC_SEARCH_DEBOUNCE_MS = 500;

interface RelatedProps {
  text: string;
  /** The places in the list above: they contain every typed word. */
  matches: readonly PilotPlace[];
  places: readonly PilotPlace[];
  row: (place: PilotPlace) => ReactNode;
}

/** Semantic search results below the exact matches and, for a question, the language model's answer. */
function Related({ text, matches, places, row }: RelatedProps) {
  const t = useText();
  // Searches for as many extra results as there are matches, because these may come up again and
  // are dropped. With 3 matches it asks for 11: even if all 3 return, 8 others can remain. Results
  // that aren't in `places` are dropped, too.
  const related = useMemo(() => {
    const matchedIds = new Set(matches.map(({ id }) => id));
    const byId = new Map(places.map((place) => [place.id, place]));
    return semanticSearchPOIs(text, matches.length + MAX_RELATED)
      .flatMap(({ poi }) => (matchedIds.has(poi.id) ? [] : (byId.get(poi.id) ?? [])))
      .slice(0, MAX_RELATED);
  }, [text, matches, places]);
  // Exact matches go first. With 3 matches the model gets these and up to 2 related places; with 5
  // or more it gets no related ones.
  const sources = [...matches, ...related].slice(0, MAX_SOURCES);
  return (
    <>
      {related.length > 0 && <Section title={t(texts.related)}>{related.map(row)}</Section>}
      {isQuestionQuery(text) && sources.length > 0 && <Answer question={text.trim()} sources={sources} />}
    </>
  );
}

/** The language model's answer to a typed question. Debounced: it is asked when the typing pauses. */
function Answer({ question, sources }: { question: string; sources: readonly PilotPlace[] }) {
  const t = useText();
  const language = useContentLanguage();
  const [debouncedQuestion] = useDebouncedValue(question, SEMANTIC_SEARCH_DEBOUNCE_MS);
  // While the typing goes on, the two texts differ and nothing is rendered, so no request starts
  // for half a question. An answer already shown disappears as soon as the text changes.
  if (debouncedQuestion !== question) return null;
  // The key makes a new question start with a fresh component. The id also holds the language, so
  // the same question in two languages has two ids.
  return (
    <AiAnalysis
      key={question}
      id={`harbours ${language} ${question}`}
      title={t(texts.answer)}
      request={() => answerRequest(question, sources, language)}
      isAutomatic
    />
  );
}

/**
 * Hands the same `close` to the page and to the card, so that either can lead back to the list.
 */
function HarbourPage({ place, places }: { place: PilotPlace; places: readonly PilotPlace[] }) {
  const close = () => closePlace('harbour');
  return (
    <PlacePage
      place={place}
      cardPlace={cardPlaceOf(place)}
      places={places}
      kinds={POI_KINDS}
      layer={LAYER}
      onBack={close}
      onOpen={openHarbour}
      addToRoute={() => addPilotPlace(place)}
    >
      <PilotCard place={place} close={close} isPage />
    </PlacePage>
  );
}
