import { ActionIcon, Button, Loader, TextInput } from '@mantine/core';
import { Crosshair, Globe, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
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

/** Moves the chart to a position that is typed, picked on the chart, or found by its name. */
export function GoToCoordinatePanel({ finders, onGoTo, onClose, ...pick }: GoToCoordinatePanelProps) {
  const go = (lat: number, lng: number, zoom?: number) => {
    onGoTo(lat, lng, zoom);
    onClose();
  };
  const [typed, setTyped] = useState({ name: '', count: 0 });
  const seek = (name: string) => setTyped(({ count }) => ({ name, count: count + 1 }));
  return (
    <>
      <CoordinateField onGo={go} onName={seek} {...pick} />
      <PlaceSearch key={typed.count} name={typed.name} finders={finders} onGo={go} onClose={onClose} />
    </>
  );
}

interface CoordinateFieldProps
  extends Pick<GoToCoordinatePanelProps, 'picking' | 'onStartPick' | 'onCancelPick'> {
  onGo: (lat: number, lng: number) => void;
  /** What was typed is the name of a place. */
  onName: (name: string) => void;
}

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
    const typed = takeTyped();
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
        inputWrapperOrder={['label', 'error', 'input']} // in line with its buttons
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

type PlaceLoad = 'none' | 'searching' | 'failed' | GeocodeResult[];

const SHORTEST_QUERY = 3;
const TYPING_PAUSE_MS = 400;
/** Of what is on board. */
const MAX_RESULTS = 8;

interface PlaceSearchProps {
  /** To begin with. */
  name: string;
  finders: readonly LoadFinder[];
  onGo: (lat: number, lng: number, zoom: number) => void;
  onClose: () => void;
}

/** What is on board is found at each key; the place service may want to be asked. */
function PlaceSearch({ name, finders, onGo, onClose }: PlaceSearchProps) {
  const t = useText();
  const [text, setText] = useState(name);
  const [load, setLoad] = useState<PlaceLoad>('none');
  const [sought, setSought] = useState('');
  const [attempt, setAttempt] = useState(0);
  const whileTyping = service('nominatim').searchWhileTyping ?? false;
  const query = text.trim();
  const { results, isAll } = useSearch(finders, query, MAX_RESULTS);

  useEffect(() => {
    if (!whileTyping) return;
    const timer = setTimeout(() => setSought(query), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [query, whileTyping]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt asks again
  useEffect(() => {
    if (sought.length < SHORTEST_QUERY) return;
    let current = true;
    setLoad('searching');
    searchPlaces(sought).then((places) => current && setLoad(places ?? 'failed'));
    return () => {
      current = false;
    };
  }, [sought, attempt]);

  const places = Array.isArray(load) ? load : [];
  const change = (next: string) => {
    setText(next);
    setSought('');
    setLoad('none');
  };
  const choose = ({ lat, lng }: GeocodeResult) => onGo(lat, lng, PLACE_ZOOM);
  const chooseEntry = (entry: SearchEntry) => {
    if (!entry.choose) return onGo(entry.lat, entry.lng, PLACE_ZOOM);
    entry.choose();
    onClose();
  };
  const search = () => {
    setSought(query);
    setAttempt(attempt + 1);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && text) {
      event.preventDefault();
      change('');
    }
    if (event.key !== 'Enter') return;
    if (results[0]) chooseEntry(results[0]);
    else if (places[0]) choose(places[0]);
    else search();
  };
  const canSearch = load === 'failed' || (load === 'none' && !whileTyping);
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
              onChoose={() => choose(place)}
            />
          );
        })}
      </div>
      {query && !isAll && <p>{t(mapTools.notAllSearched)}</p>}
      {Array.isArray(load) && places.length === 0 && (
        <p>{t(results.length > 0 ? mapTools.noOtherPlace : mapTools.noPlace)}</p>
      )}
      {load === 'failed' && <p className={styles.failed}>{t(mapTools.searchFailed)}</p>}
      {canSearch && query.length >= SHORTEST_QUERY && (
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
