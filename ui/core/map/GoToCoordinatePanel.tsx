import { ActionIcon, Button, Loader, TextInput } from '@mantine/core';
import { Crosshair, Globe, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { asyncEffect } from '../asyncEffect';
import type { LoadFinder, SearchEntry } from '../feature';
import { useText } from '../i18n/texts';
import kit from '../kit/kit.module.css';
import { Card } from '../kit/lists';
import { Tooltip } from '../kit/Tooltip';
import { common } from '../kit/texts';
import { takeTyped } from '../kit/typeAhead';
import { type GeocodeResult, searchPlaces } from '../net/geocoder';
import { service } from '../net/services';
import { entryDescription, useSearch } from '../searchByName';
import { parseCoordinatePair } from './coordinates';
import { mapTools } from './mapTexts';
import styles from './tools.module.css';

interface GoToCoordinatePanelProps {
  finders: readonly LoadFinder[];
  onGoTo: (lat: number, lng: number, zoom?: number) => void;
  onClose: () => void;
  picking: boolean;
  onStartPick: () => void;
  onCancelPick: () => void;
}

const PLACE_ZOOM = 12;

/** The panel "Go to": moves the chart to a position that is typed, picked on the chart, or found by its name. */
export function GoToCoordinatePanel({ finders, onGoTo, onClose, ...pick }: GoToCoordinatePanelProps) {
  const go = (lat: number, lng: number, zoom?: number) => {
    onGoTo(lat, lng, zoom);
    onClose();
  };
  /** A name typed into the coordinate field. Each one restarts the place search with it. */
  const [typedName, setTypedName] = useState({ name: '', count: 0 });
  const searchName = (name: string) => setTypedName(({ count }) => ({ name, count: count + 1 }));
  return (
    <>
      <CoordinateField onGo={go} onName={searchName} {...pick} />
      <PlaceSearch
        key={typedName.count}
        name={typedName.name}
        finders={finders}
        onGo={go}
        onClose={onClose}
      />
    </>
  );
}

interface CoordinateFieldProps
  extends Pick<GoToCoordinatePanelProps, 'picking' | 'onStartPick' | 'onCancelPick'> {
  onGo: (lat: number, lng: number) => void;
  /** Called when the text is the name of a place instead of a position. */
  onName: (name: string) => void;
}

/** A field for a position in any usual notation, which can also be picked on the chart. */
function CoordinateField({ onGo, onName, picking, onStartPick, onCancelPick }: CoordinateFieldProps) {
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
  useEffect(() => field.current?.focus(), []); // also when the panel is unfolded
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

/** Searches for places over the network: while typing if the geocoder's terms allow that, else when `search` is called. */
function useNetworkSearch(query: string) {
  const [load, setLoad] = useState<PlaceLoad>('none');
  const [searchedQuery, setSearchedQuery] = useState('');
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
  finders: readonly LoadFinder[];
  onGo: (lat: number, lng: number, zoom: number) => void;
  onClose: () => void;
}

/** A search field for places. Data on board is searched at each key, the network often only on request. */
function PlaceSearch({ name, finders, onGo, onClose }: PlaceSearchProps) {
  const t = useText();
  const [text, setText] = useState(name);
  const query = text.trim();
  const { results, isAll } = useSearch(finders, query, MAX_RESULTS);
  const { load, search, reset, canSearch } = useNetworkSearch(query);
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
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && text) {
      event.preventDefault();
      change('');
    }
    if (event.key !== 'Enter') return;
    if (results[0]) chooseEntry(results[0]);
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
          />
        ))}
        {places.map((place) => {
          const pieces = place.displayName.split(',');
          return (
            <FoundPlace
              key={`${place.lat},${place.lng}`}
              name={pieces.slice(0, 2).join(',').trim()}
              about={pieces.slice(2).join(',').trim()}
              onChoose={() => choosePlace(place)}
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

function FoundPlace({ name, about, onChoose }: { name: string; about: string; onChoose: () => void }) {
  return (
    <Card onChoose={onChoose}>
      {name}
      {about && <div className={kit.note}>{about}</div>}
    </Card>
  );
}
