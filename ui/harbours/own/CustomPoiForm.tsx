/*
 * Shows the dialogs for adding a place of the sailor's own and for editing its notes. Both are
 * driven by the `useNewPoi` store: each is rendered while the store holds its position or its
 * place, and both finish through `endPoi`. What is typed stays in the form's local state and
 * reaches `useUserPOIs` only on submit, so cancelling leaves the saved places as they were. The
 * two forms share the same fields for notes.
 */
import { Button, Group, Select, Stack, Textarea, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { foldLongitude, haversineNm, type LatLng } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Dialog } from '../../core/kit/Dialog';
import { common } from '../../core/kit/texts';
import { parseCoordinatePair } from '../../core/map/coordinates';
import { setOverlay } from '../../core/session/overlays';
import { keepInSight } from '../../core/session/useFlyTo';
import { poiTypes } from '../harbourTexts';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';
import { ownPlaces as texts } from '../texts';
import { endPoi, useNewPoi } from './useNewPoi';
import { type PoiNotes, USER_POI_TYPES, type UserPoiInput, useUserPOIs } from './useUserPOIs';

/** The form's rounding to five decimals moves a position less than this. Beyond it, the sailor has typed another position. */
const ROUNDING_NM = 0.01;

/** The dialog that adds a place of the sailor's own where the chart was pressed. */
export function NewPoi() {
  const position = useNewPoi((s) => s.position);
  const create = (input: UserPoiInput) => {
    const poi = useUserPOIs.getState().createPOI(input);
    setOverlay('showSeaSeek', true); // the pilot guide's layer, which also shows the sailor's own places
    // Compares the saved place with the pressed point. Rounding 48.123456 to 48.12346 moves it by
    // about 0.0002 miles, far below the limit, so the chart stays put. Changing the latitude by
    // 0.001° moves it by 0.06 miles, and the new place may be out of view.
    const isTyped = position && haversineNm(position.lat, position.lng, poi.lat, poi.lng) > ROUNDING_NM;
    if (isTyped) keepInSight([poi]);
    endPoi();
  };
  return position && <CustomPoiForm initialPosition={position} onSubmit={create} onCancel={endPoi} />;
}

/** The dialog that edits the notes of one of the sailor's own places. */
export function PoiNotesForm() {
  const poi = useNewPoi((s) => s.poiToEdit);
  // The key gives each place a form of its own. Without it, switching to another place would keep
  // the previous one's notes in the state, and saving would write them to the wrong place.
  return poi && <NotesForm key={poi.id} poi={poi} />;
}

function NotesForm({ poi }: { poi: SeaSeekPoi }) {
  const t = useText();
  // A draft copied once from the place.
  const [notes, setNotes] = useState<PoiNotes>({
    descriptionEn: poi.descriptionEn,
    descriptionFr: poi.descriptionFr,
  });
  const submit = (event: FormEvent) => {
    // Keeps the browser from sending the form itself, which would reload the page.
    event.preventDefault();
    useUserPOIs.getState().changeNotes(poi.id, notes);
    endPoi();
  };
  return (
    <Dialog onClose={endPoi} size={440} title={poi.name}>
      <form onSubmit={submit}>
        <Stack gap="sm">
          <NotesFields notes={notes} onChange={setNotes} />
          <Group justify="flex-end" gap="sm">
            <Button onClick={endPoi}>{t(common.cancel)}</Button>
            <Button type="submit" variant="filled" color="blue">
              {t(texts.save)}
            </Button>
          </Group>
        </Stack>
      </form>
    </Dialog>
  );
}

/** A text field for the notes in each language, that of the interface first. */
function NotesFields({ notes, onChange }: { notes: PoiNotes; onChange: (notes: PoiNotes) => void }) {
  const t = useText();
  const language = useContentLanguage();
  const descriptions = ['descriptionEn', 'descriptionFr'] as const;
  // `toReversed` returns a new array, as the constant one is read-only. Each field replaces only
  // its own language in a copy of the notes, so the other text is kept.
  return (language === 'fr' ? descriptions.toReversed() : descriptions).map((key) => (
    <Textarea
      key={key}
      autosize
      minRows={2}
      maxRows={8}
      label={t(texts[key])}
      value={notes[key]}
      onChange={(event) => onChange({ ...notes, [key]: event.currentTarget.value })}
    />
  ));
}

interface CustomPoiFormProps {
  initialPosition: LatLng;
  onSubmit: (input: UserPoiInput) => void;
  onCancel: () => void;
}

function CustomPoiForm({ initialPosition, onSubmit, onCancel }: CustomPoiFormProps) {
  const t = useText();
  const [name, setName] = useState('');
  const [type, setType] = useState<UserPoiInput['type']>('anchorage');
  // Coordinates are kept as text, so that unfinished input such as "-" or "48." can stand in the
  // field. They are parsed on submit.
  const [lat, setLat] = useState(initialPosition.lat.toFixed(5));
  // Brings a longitude past the date line back into range: 180.5 is shown as "-179.50000".
  const [lng, setLng] = useState(foldLongitude(initialPosition.lng).toFixed(5));
  const [notes, setNotes] = useState({ descriptionEn: '', descriptionFr: '' });
  // One error at a time. An invalid position marks both coordinate fields, but the message stands
  // only under the latitude.
  const [invalidField, setInvalidField] = useState<'name' | 'position' | null>(null);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Both fields are parsed as one pair, such as "48.12346 / -4.50000", so the result doesn't
    // tell which of them was wrong.
    const position = parseCoordinatePair(`${lat} / ${lng}`);
    // A name of nothing but spaces counts as missing. The trimming is only for this test: the name
    // is passed on as typed.
    if (!name.trim()) setInvalidField('name');
    else if (!position) setInvalidField('position');
    else onSubmit({ name, type, ...position, ...notes });
  };
  // Builds the change handler for a text field. Typing in any of these fields clears the error,
  // even one that belongs to another field, and the next submit checks everything again.
  const change = (set: (text: string) => void) => (event: { currentTarget: { value: string } }) => {
    set(event.currentTarget.value);
    setInvalidField(null);
  };
  // `noValidate` turns off the browser's own checks, so that the errors above are the ones shown.
  // The type can't be cleared: `allowDeselect` is off, and a null choice is ignored.
  return (
    <Dialog onClose={onCancel} size={440} title={t(texts.title)}>
      <form onSubmit={submit} noValidate>
        <Stack gap="sm">
          <TextInput
            data-autofocus
            withAsterisk
            label={t(texts.name)}
            placeholder={t(texts.namePlaceholder)}
            value={name}
            error={invalidField === 'name' && t(texts.nameRequired)}
            onChange={change(setName)}
          />
          <Select
            label={t(texts.type)}
            allowDeselect={false}
            data={USER_POI_TYPES.map((value) => ({ value, label: t(poiTypes[value]) }))}
            value={type}
            onChange={(chosen) => chosen && setType(chosen)}
          />
          <Group grow gap="sm" align="flex-start">
            <TextInput
              label={t(texts.lat)}
              value={lat}
              error={invalidField === 'position' && t(texts.invalidCoordinates)}
              onChange={change(setLat)}
            />
            <TextInput
              label={t(texts.lng)}
              value={lng}
              error={invalidField === 'position'}
              onChange={change(setLng)}
            />
          </Group>
          <NotesFields notes={notes} onChange={setNotes} />
          <Group justify="flex-end" gap="sm">
            <Button onClick={onCancel}>{t(common.cancel)}</Button>
            <Button type="submit" variant="filled" color="blue">
              {t(texts.create)}
            </Button>
          </Group>
        </Stack>
      </form>
    </Dialog>
  );
}
