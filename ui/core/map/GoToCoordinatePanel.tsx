import { ActionIcon, Button, Loader, TextInput } from '@mantine/core';
import { Crosshair, Globe, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { asyncEffect } from '../asyncEffect';
import type { LoadFinder, SearchEntry } from '../feature';
import { useText } from '../i18n/texts';
import { Tooltip } from '../kit/Tooltip';
import { common } from '../kit/texts';
import { takeTyped } from '../kit/typeAhead';
import { type GeocodeResult, searchPlaces } from '../net/geocoder';
import { service } from '../net/services';
import { entryDescription, takenByEnter, useSearch } from '../searchByName';
import { parseCoordinatePair } from './coordinates';
import { FoundPlace } from './FoundPlace';
import { mapTools } from './mapTexts';
import styles from './tools.module.css';

interface GoToCoordinatePanelProps {
  finders: readonly LoadFinder[];
  /** A name that isn't on board: the panel opens with the online search for it. */
  wantedName: string;
  onGoTo: (lat: number, lng: number, zoom?: number) => void;
  /** Appends a place that was found online to the route. */
  onAdd: (name: string, lat: number, lng: number) => void;
  onClose: () => void;
  picking: boolean;
  onStartPick: () => void;
  onCancelPick: () => void;
}

const PLACE_ZOOM = 12;

/** The panel "Go to": moves the chart to a position that is typed, picked on the chart, or found by its name. */
export function GoToCoordinatePanel({
  finders,
  wantedName,
  onGoTo,
  onAdd,
  onClose,
  ...pick
}: GoToCoordinatePanelProps) {
  const go = (lat: number, lng: number, zoom?: number) => {
    onGoTo(lat, lng, zoom);
    onClose();
  };
  /** A name typed into the coordinate field. Each one restarts the place search with it. */
  const [typedName, setTypedName] = useState({ name: wantedName, count: 0 });
  const searchName = (name: string) => setTypedName(({ count }) => ({ name, count: count + 1 }));
  return (
    <>
      <CoordinateField isFocused={wantedName === ''} onGo={go} onName={searchName} {...pick} />
      <PlaceSearch
        key={typedName.count}
        name={typedName.name}
        isWantedOnline={wantedName !== '' && typedName.count === 0}
        finders={finders}
        onGo={go}
        onAdd={onAdd}
        onClose={onClose}
      />
    </>
  );
}

interface CoordinateFieldProps
  extends Pick<GoToCoordinatePanelProps, 'picking' | 'onStartPick' | 'onCancelPick'> {
  isFocused: boolean;
  onGo: (lat: number, lng: number) => void;
  /** Called when the text is the name of a place instead of a position. */
  onName: (name: string) => void;
}

/** A field for a position in any usual notation, which can also be picked on the chart. */
function CoordinateField({
  isFocused,
  onGo,
  onName,
  picking,
  onStartPick,
  onCancelPick,
}: CoordinateFieldProps) {
  const t = useText();
  const [text, setText] = useState('');
  const [unreadable, setUnreadable] = useState(false);
  const change = (next: string) => {
    setText(next);
    setUnreadable(false);
  };
  useEffect(() => {
    const onPicked = (event: Event) => {
      const { lat, lng } = (event as CustomEvent<{ lat: string; lng: string }>).detail;
      setText(`${lat} / ${lng}`);
      setUnreadable(false);
    };
    window.addEventListener('coordinate-picked', onPicked);
    return () => window.removeEventListener('coordinate-picked', onPicked);
  }, []);
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (isFocused) field.current?.focus(); // also when the panel is unfolded
  }, [isFocused]);
  const onFocus = () => {
    const typed = takeTyped(); // keys that were pressed while the panel was loading
    if (typed.text) change(text + typed.text);
    if (typed.isEntered) go(text + typed.text);
  };
  const go = (entered: string) => {
    const position = parseCoordinatePair(entered);
    if (position) return onGo(position.lat, position.lng);
    const isName = /\p{L}{2}/u.test(entered) && !/\d/.test(entered);
    if (isName) onName(entered.trim());
    setText(isName ? '' : entered);
    setUnreadable(!isName);
  };
  const onKeyDown = ({ key }: KeyboardEvent) => key === 'Enter' && go(text);
  const hint = t(picking ? mapTools.pickingFromMap : mapTools.pickFromMap);
  return (
    <div className={styles.fieldRow}>
      <TextInput
        ref={field}
        label={t(mapTools.coordinates)}
        placeholder={t(picking ? mapTools.pickingFromMap : mapTools.coordinatePlaceholder)}
        value={text}
        readOnly={picking}
        error={unreadable && t(mapTools.unreadable)}
        inputWrapperOrder={['label', 'error', 'input']} // so that the input stays in line with the buttons
        onChange={(event) => change(event.currentTarget.value)}
        onFocus={onFocus}
        onKeyDown={onKeyDown}
      />
      <Tooltip content={hint}>
        <ActionIcon
          size={36}
          variant="default"
          aria-label={hint}
          aria-pressed={picking}
          className={picking ? styles.picking : undefined}
          onClick={picking ? onCancelPick : onStartPick}
        >
          <Crosshair size={16} />
        </ActionIcon>
      </Tooltip>
      <Button variant="filled" onClick={() => go(text)}>
        {t(mapTools.go)}
      </Button>
    </div>
  );
}

/** The result of a search over the network. */
type PlaceLoad = 'none' | 'searching' | 'failed' | GeocodeResult[];

const SHORTEST_QUERY = 3;
const DEBOUNCE_MS = 400;

/** Searches for places over the network: while typing if the geocoder's terms allow that, else when `search` is called. With `isWanted` it begins at once. */
function useNetworkSearch(query: string, isWanted: boolean) {
  const [load, setLoad] = useState<PlaceLoad>('none');
  const [searchedQuery, setSearchedQuery] = useState(isWanted ? query : '');
  const [attempt, setAttempt] = useState(0);
  const searchesWhileTyping = service('nominatim').searchWhileTyping ?? false;

  useEffect(() => {
    if (!searchesWhileTyping) return;
    const timer = setTimeout(() => setSearchedQuery(query), DEBOUNCE_MS);
    return () => clearTimeout(timer);
  }, [query, searchesWhileTyping]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt searches again
  useEffect(() => {
    if (searchedQuery.length < SHORTEST_QUERY) return;
    setLoad('searching');
    return asyncEffect(async (signal) => {
      const places = await searchPlaces(searchedQuery);
      if (!signal.aborted) setLoad(places ?? 'failed');
    });
  }, [searchedQuery, attempt]);

  const search = () => {
    setSearchedQuery(query);
    setAttempt(attempt + 1);
  };
  const reset = () => {
    setSearchedQuery('');
    setLoad('none');
  };
  const needsButton = load === 'failed' || (load === 'none' && !searchesWhileTyping);
  return { load, search, reset, canSearch: needsButton && query.length >= SHORTEST_QUERY };
}

/** Maximum number of results shown from the data on board. */
const MAX_RESULTS = 8;

interface PlaceSearchProps {
  /** Initial text of the field. */
  name: string;
  /** Whether to search online for it at once. */
  isWantedOnline: boolean;
  finders: readonly LoadFinder[];
  onGo: (lat: number, lng: number, zoom: number) => void;
  onAdd: GoToCoordinatePanelProps['onAdd'];
  onClose: () => void;
}

/** A search field for places. Data on board is searched at each key, the network often only on request. */
function PlaceSearch({ name, isWantedOnline, finders, onGo, onAdd, onClose }: PlaceSearchProps) {
  const t = useText();
  const [text, setText] = useState(name);
  const query = text.trim();
  const { search: searchOnBoard, isAll } = useSearch(finders);
  const results = useMemo(() => searchOnBoard(query, MAX_RESULTS), [searchOnBoard, query]);
  const { load, search, reset, canSearch } = useNetworkSearch(query, isWantedOnline);
  const places = Array.isArray(load) ? load : [];

  const change = (next: string) => {
    setText(next);
    reset();
  };
  const choosePlace = ({ lat, lng }: GeocodeResult) => onGo(lat, lng, PLACE_ZOOM);
  const chooseEntry = (entry: SearchEntry) => {
    if (!entry.choose) return onGo(entry.lat, entry.lng, PLACE_ZOOM);
    entry.choose();
    onClose();
  };
  const add = ({ lat, lng }: LatLng, addToRoute?: () => void) => {
    addToRoute?.();
    onGo(lat, lng, PLACE_ZOOM);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && text) {
      event.preventDefault();
      change('');
    }
    if (event.key !== 'Enter') return;
    const entry = takenByEnter(results, query);
    if (entry) chooseEntry(entry);
    else if (places[0]) choosePlace(places[0]);
    else search();
  };
  return (
    <>
      <TextInput
        mt="md"
        autoFocus={name !== ''}
        label={t(mapTools.place)}
        placeholder={t(mapTools.placePlaceholder)}
        leftSection={<Search size={16} />}
        rightSection={load === 'searching' && <Loader size={16} />}
        value={text}
        onChange={(event) => change(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      <div className={styles.places}>
        {results.map((entry, i) => (
          <FoundPlace
            key={i}
            name={entry.name}
            about={entryDescription(entry, query)}
            onChoose={() => chooseEntry(entry)}
            onAdd={entry.addToRoute && (() => add(entry, entry.addToRoute))}
          />
        ))}
        {places.map((place) => {
          const pieces = place.displayName.split(',');
          const placeName = pieces.slice(0, 2).join(',').trim();
          return (
            <FoundPlace
              key={`${place.lat},${place.lng}`}
              name={placeName}
              about={pieces.slice(2).join(',').trim()}
              onChoose={() => choosePlace(place)}
              onAdd={() => add(place, () => onAdd(pieces[0]?.trim() ?? '', place.lat, place.lng))}
            />
          );
        })}
      </div>
      {query && !isAll && <p>{t(mapTools.notAllSearched)}</p>}
      {Array.isArray(load) && places.length === 0 && (
        <p>{t(results.length > 0 ? mapTools.noOtherPlace : mapTools.noPlace)}</p>
      )}
      {load === 'failed' && <p className={styles.failed}>{t(mapTools.searchFailed)}</p>}
      {canSearch && (
        <Button mt="xs" fullWidth leftSection={<Globe size={16} aria-hidden />} onClick={search}>
          {t(load === 'failed' ? common.tryAgain : mapTools.searchElsewhere)}
        </Button>
      )}
    </>
  );
}
