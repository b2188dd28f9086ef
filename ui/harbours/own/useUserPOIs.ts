import { create } from 'zustand';
import { foldLongitude } from '../../../common/sphere';
import { formatDegMin } from '../../core/i18n/format';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo, putBack } from '../../core/kit/undo';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedList } from '../../core/store/storedValue';
import { nearestGuideRegion } from '../pilot/sailingGuides';
import { SeaSeekPoi } from '../pilot/seaSeekPoi';
import { ownPlaces } from '../texts';

/** The types of places that a sailor can add, in the order of the form's menu. */
export const USER_POI_TYPES = ['anchorage', 'port', 'marina', 'diving', 'poi'] as const;

/** A place's notes in both languages. Either can be empty. */
export type PoiNotes = Pick<SeaSeekPoi, 'descriptionEn' | 'descriptionFr'>;

export interface UserPoiInput extends PoiNotes {
  name: string;
  lat: number;
  lng: number;
  type: (typeof USER_POI_TYPES)[number];
}

interface UserPoiStore {
  /** In the order of their creation. */
  userPOIs: readonly SeaSeekPoi[];
  createPOI(input: UserPoiInput): SeaSeekPoi;
  changeNotes(id: string, notes: PoiNotes): void;
  /** Deletes a place, and offers to undo that. */
  deletePOI(id: string): void;
}

const KEY = 'brivanta-user-pois';
const saved = storedList(KEY, SeaSeekPoi);

function newPoi({ name, lat, lng: typedLng, type, descriptionFr, descriptionEn }: UserPoiInput): SeaSeekPoi {
  const lng = foldLongitude(typedLng);
  const guide = nearestGuideRegion(lat, lng);
  return {
    id: `user-poi-${Date.now()}-${Math.random().toString(36).slice(2, 6)}`,
    name: name.trim(),
    lat,
    lng,
    latStr: formatDegMin(lat, true),
    lngStr: formatDegMin(lng, false),
    type,
    breadcrumb: ['User', 'Custom POI'],
    sourceGuide: guide.slug,
    sourceGuideName: guide.name,
    parentRegion: 'User',
    descriptionFr: descriptionFr.trim(),
    descriptionEn: descriptionEn.trim(),
    number: '',
    isParentRegion: false,
    isUserCreated: true,
    images: [],
  };
}

/** The sailor's own places, saved at each change. */
export const useUserPOIs = create<UserPoiStore>()((set, get) => ({
  userPOIs: saved.read(),
  createPOI(input) {
    const poi = newPoi(input);
    set({ userPOIs: [...get().userPOIs, poi] });
    return poi;
  },
  changeNotes(id, { descriptionEn, descriptionFr }) {
    const notes = { descriptionEn: descriptionEn.trim(), descriptionFr: descriptionFr.trim() };
    set({ userPOIs: get().userPOIs.map((poi) => (poi.id === id ? { ...poi, ...notes } : poi)) });
  },
  deletePOI(id) {
    const deleted = [...get().userPOIs.entries()].filter(([, poi]) => poi.id === id);
    const [first] = deleted;
    if (!first) return;
    set({ userPOIs: get().userPOIs.filter((poi) => poi.id !== id) });
    offerUndo({ text: ownPlaces.deleted, values: { name: first[1].name } }, () =>
      set({ userPOIs: putBack(get().userPOIs, deleted) }),
    );
  },
}));

/** Subscribes to changes made in other windows. Returns the unsubscribe function. */
export const followOwnPlaces = () =>
  followOtherWindows(KEY, () => useUserPOIs.setState({ userPOIs: saved.read() }));

onChangeOf(useUserPOIs, (now, before) => {
  if (now.userPOIs !== before.userPOIs) saved.write([...now.userPOIs]);
});
