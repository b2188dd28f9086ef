import { ActionIcon, Button, Loader, TextInput } from '@mantine/core';
import { Crosshair, Locate, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { useText } from '../i18n/texts';
import { Card } from '../kit/lists';
import { Panel } from '../kit/Panel';
import { Tooltip } from '../kit/Tooltip';
import { type GeocodeResult, searchPlaces } from '../net/geocoder';
import { service } from '../net/services';
import { parseCoordinatePair } from './coordinates';
import { map } from './texts';
import styles from './tools.module.css';

interface GoToCoordinatePanelProps {
  onGoTo: (lat: number, lng: number, zoom?: number) => void;
  onClose: () => void;
  picking: boolean;
  onStartPick: () => void;
  onCancelPick: () => void;
}

const PLACE_ZOOM = 12;

/** Moves the chart to a position that is typed, picked on the chart, or found by its name. */
export function GoToCoordinatePanel({ onGoTo, onClose, ...pick }: GoToCoordinatePanelProps) {
  const t = useText();
  const go = (lat: number, lng: number, zoom?: number) => {
    onGoTo(lat, lng, zoom);
    onClose();
  };
  return (
    <Panel title={t(map.goToCoordinates)} icon={Locate} width={360} onClose={onClose}>
      <CoordinateField onGo={go} onClose={onClose} {...pick} />
      <PlaceSearch onGo={go} />
    </Panel>
  );
}

interface CoordinateFieldProps
  extends Pick<GoToCoordinatePanelProps, 'picking' | 'onStartPick' | 'onCancelPick'> {
  onGo: (lat: number, lng: number) => void;
  onClose: () => void;
}

function CoordinateField({ onGo, onClose, picking, onStartPick, onCancelPick }: CoordinateFieldProps) {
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
  const go = () => {
    const position = parseCoordinatePair(text);
    if (position) onGo(position.lat, position.lng);
    else setUnreadable(true);
  };
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') go();
    if (key === 'Escape') onClose();
  };
  const hint = t(picking ? map.pickingFromMap : map.pickFromMap);
  return (
    <div className={styles.fieldRow}>
      <TextInput
        autoFocus
        label={t(map.coordinates)}
        placeholder={t(picking ? map.pickingFromMap : map.coordinatePlaceholder)}
        value={text}
        readOnly={picking}
        error={unreadable && t(map.unreadable)}
        inputWrapperOrder={['label', 'error', 'input']} // in line with its buttons
        onChange={(event) => change(event.currentTarget.value)}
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
      <Button variant="filled" onClick={go}>
        {t(map.go)}
      </Button>
    </div>
  );
}

type PlaceLoad = 'none' | 'searching' | 'failed' | GeocodeResult[];

const SHORTEST_QUERY = 3;
const TYPING_PAUSE_MS = 400;

function PlaceSearch({ onGo }: { onGo: (lat: number, lng: number, zoom: number) => void }) {
  const t = useText();
  const [text, setText] = useState('');
  const [load, setLoad] = useState<PlaceLoad>('none');
  const [sought, setSought] = useState('');
  const [attempt, setAttempt] = useState(0);
  const whileTyping = service('nominatim').searchWhileTyping ?? false;
  const query = text.trim();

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
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') change('');
    if (key !== 'Enter') return;
    if (places[0]) choose(places[0]);
    else {
      setSought(query);
      setAttempt(attempt + 1);
    }
  };
  return (
    <>
      <TextInput
        mt="md"
        label={t(map.place)}
        placeholder={t(map.placePlaceholder)}
        description={whileTyping ? undefined : t(map.enterSearches)}
        inputWrapperOrder={['label', 'input', 'description', 'error']}
        error={load === 'failed' && t(map.searchFailed)}
        leftSection={<Search size={16} />}
        rightSection={load === 'searching' && <Loader size={16} />}
        value={text}
        onChange={(event) => change(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      {Array.isArray(load) && places.length === 0 && <p>{t(map.noPlace)}</p>}
      <div className={styles.places}>
        {places.map((place) => (
          <PlaceCard key={`${place.lat},${place.lng}`} place={place} onChoose={() => choose(place)} />
        ))}
      </div>
    </>
  );
}

function PlaceCard({ place, onChoose }: { place: GeocodeResult; onChoose: () => void }) {
  const pieces = place.displayName.split(',');
  const rest = pieces.slice(2).join(',').trim();
  return (
    <Card onChoose={onChoose}>
      {pieces.slice(0, 2).join(',').trim()}
      {rest && <div className={styles.soft}>{rest}</div>}
    </Card>
  );
}
