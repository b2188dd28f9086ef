/*
 * Turns the raw attributes and shapes of chart cells into plain records with readable words in
 * English and French. The tables of classes decide both which objects are requested from the cells
 * and which list a record ends up in. Each object first gets a common base with id, position and
 * texts, and the builder for its kind then spreads its own fields over that base. Values that a
 * cell lacks become undefined on the way and are removed at the end, so a missing field means that
 * the cell says nothing about it. Lights are handled last in each cell, because they may belong to
 * a mark that comes later in the same cell.
 */
import type { Position } from 'geojson';
import type {
  ChartCell,
  ChartedRules,
  ChartObjects,
  ChartShape,
  HarbourServices,
  LightCodes,
  SeamarkRecord,
  SeamarkType,
  Words,
  WreckRecord,
} from '../../../common/encObjects';
import { s57Codes, s57List, s57Words } from '../../../common/s57Words';
import type { CellObject } from './cellFile';
import { middleOf } from './shapes';
import { type ChartedCell, cellsShownAt, shownObjects } from './shownCells';

/** S-57 classes of buoys, beacons and landmarks, with the page's names for them. */
const MARKS: Record<string, SeamarkType> = {
  BOYLAT: 'buoy_lateral',
  BOYCAR: 'buoy_cardinal',
  BOYISD: 'buoy_isolated',
  BOYSAW: 'buoy_safewater',
  BOYSPP: 'buoy_special',
  BCNLAT: 'beacon_lateral',
  BCNCAR: 'beacon_cardinal',
  BCNISD: 'beacon_isolated',
  BCNSAW: 'beacon_safewater',
  BCNSPP: 'beacon_special',
  LNDMRK: 'landmark',
  // River charts.
  BOYWTW: 'buoy_special',
  BCNWTW: 'beacon_special',
};

/** Classes that are listed as regulated areas: their names, and the attribute with their category. */
const REGULATED: Record<string, [english: string, french: string, category?: string]> = {
  RESARE: ['Restricted area', 'Zone de restriction', 'CATREA'],
  ACHARE: ['Anchorage area', 'Zone de mouillage', 'CATACH'],
  ACHBRT: ['Anchor berth', 'Poste de mouillage', 'CATACH'],
  FAIRWY: ['Fairway', 'Chenal'],
  CBLARE: ['Cable area', 'Zone de câbles', 'CATCBL'],
  PIPARE: ['Pipeline area', 'Zone de canalisations', 'CATPIP'],
  DMPGRD: ['Dumping ground', 'Zone de dépôt', 'CATDPG'],
  MARCUL: ['Marine farm', 'Ferme marine', 'CATMFA'],
  RECTRC: ['Recommended track', 'Route recommandée', 'CATTRK'],
  NAVLNE: ['Navigation line', 'Ligne de navigation', 'CATNAV'],
  CGUSTA: ['Coastguard station', 'Station de garde-côtes'],
  SPLARE: ['Seaplane landing area', 'Zone d’amerrissage'],
  LOCMAG: ['Local magnetic anomaly', 'Anomalie magnétique locale'],
  ADMARE: ['Administration area', 'Zone administrative'],
  ICEARE: ['Ice area', 'Zone de glace'],
  CTSARE: ['Cargo transshipment area', 'Zone de transbordement'],
  DISMAR: ['Distance mark', 'Marque de distance', 'CATDIS'],
  MIPARE: ['Military practice area', 'Zone d’exercices militaires', 'CATMPA'],
  CTNARE: ['Caution area', 'Zone de prudence'],
  PRCARE: ['Precautionary area', 'Zone de précaution'],
};

/** Classes that are listed there only if the object has restrictions. */
const RESTRICTED: typeof REGULATED = {
  DRGARE: ['Dredged area', 'Zone draguée'],
  DWRTPT: ['Deep water route', 'Route en eau profonde'],
  ICNARE: ['Incineration area', 'Zone d’incinération'],
  ISTZNE: ['Inshore traffic zone', 'Zone de navigation côtière'],
  OSPARE: ['Offshore production area', 'Zone d’exploitation en mer'],
  SUBTLN: ['Submarine transit lane', 'Couloir de transit de sous-marins'],
  TESARE: ['Territorial sea', 'Mer territoriale'],
  TSSCRS: ['Crossing of traffic lanes', 'Croisement de voies de circulation'],
  TSSLPT: ['Traffic lane', 'Voie de circulation'],
  TSSRON: ['Traffic roundabout', 'Rond-point de circulation'],
  TSEZNE: ['Traffic separation zone', 'Zone de séparation du trafic'],
};

/** Classes of harbour features. */
const HARBOUR: typeof REGULATED = {
  HRBARE: ['Harbour area', 'Zone portuaire'],
  HRBFAC: ['Harbour facility', 'Installation portuaire', 'CATHAF'],
  BERTHS: ['Berth', 'Poste à quai'],
  PILBOP: ['Pilot boarding place', 'Station de pilotage', 'CATPIL'],
  RSCSTA: ['Rescue station', 'Station de sauvetage', 'CATRSC'],
  SMCFAC: ['Small craft facility', 'Installation de plaisance', 'CATSCF'],
  CRANES: ['Crane', 'Grue', 'CATCRN'],
  BUISGL: ['Building', 'Bâtiment', 'FUNCTN'],
  CHKPNT: ['Checkpoint', 'Point de contrôle', 'CATCHP'],
  FLODOC: ['Floating dock', 'Dock flottant'],
  GRIDRN: ['Gridiron', 'Gril de carénage'],
  HULKES: ['Hulk', 'Ponton-épave', 'CATHLK'],
  OILBAR: ['Oil barrier', 'Barrage antipollution', 'CATOLB'],
};

/** Classes of dangers, with the attribute that has their category. */
const DANGERS: Record<string, [type: WreckRecord['type'], category: string]> = {
  WRECKS: ['wreck', 'CATWRK'],
  OBSTRN: ['obstruction', 'CATOBS'],
  UWTROC: ['rock', 'NATSUR'],
};

/**
 * Built from the tables, so a class added to one of them is also requested from the cells. A class
 * that is missing here never reaches the loop in `chartObjects`.
 */
const CLASSES = new Set(
  [MARKS, REGULATED, RESTRICTED, HARBOUR].flatMap(Object.keys).concat('LIGHTS', Object.keys(DANGERS)),
);

/** A zoom beyond any cell's scale, at which the most detailed cell of each place hides the others. */
const CLOSEST_ZOOM = 30;

/** Collects the marks, dangers, regulated areas and harbour features of the cells, for the page. */
export function chartObjects(cells: readonly ChartedCell[]): ChartObjects {
  const result: ChartObjects = {
    cells: cells.map(describe),
    seamarks: [],
    wrecks: [],
    regulatedAreas: [],
    portFeatures: [],
  };
  // Shared by all cells, because neighbouring cells can both contain a point on their common edge.
  // The part counts below start anew in each cell instead.
  const pointIds = new Set<string>();
  for (const shownCell of cellsShownAt(CLOSEST_ZOOM, cells)) {
    const partCounts = new Map<string, number>();
    // Lights wait here until all marks of the cell are known, since a light may come before its
    // mark.
    const lights: [CellObject, Base][] = [];
    // Holds the same record objects as `result.seamarks`, so a light that is added through this
    // map also appears in the result.
    const marksByPlace = new Map<string, SeamarkRecord>();
    for (const object of shownObjects(shownCell, CLASSES)) {
      const { s57, geometry, attributes } = object;
      const base = baseOf(object, shownCell.cell.name);
      if (geometry.type === 'Point') {
        if (pointIds.has(base.id)) continue; // on the common edge of two cells
        pointIds.add(base.id);
      } else {
        // Lines and areas can come in several pieces with the same id. The first piece keeps the
        // id, the next ones get "-2", "-3" and so on. Changing `base` is harmless because `baseOf`
        // makes a new one for each object.
        const part = (partCounts.get(base.id) ?? 0) + 1;
        partCounts.set(base.id, part);
        if (part > 1) base.id += `-${part}`;
      }
      const mark = MARKS[s57];
      if (mark) {
        const record = seamark(mark, object, base);
        result.seamarks.push(record);
        marksByPlace.set(placeKey(base), record);
      } else if (s57 === 'LIGHTS') lights.push([object, base]);
      else if (DANGERS[s57]) result.wrecks.push(danger(DANGERS[s57], object, base));
      else {
        const feature = { ...base, s57, ...shapeOf(object), ...season(attributes) };
        // A class in `RESTRICTED` counts only with a RESTRN value: a dredged area without one
        // matches neither this nor the harbour table, and is left out.
        const regulated = REGULATED[s57] ?? (attributes.RESTRN ? RESTRICTED[s57] : undefined);
        if (regulated) {
          result.regulatedAreas.push({ ...feature, ...classWords(regulated, object), ...rules(object) });
        } else if (HARBOUR[s57]) {
          result.portFeatures.push({ ...feature, ...classWords(HARBOUR[s57], object), ...services(object) });
        }
      }
    }
    // The first light at a mark's position is stored with the mark, further ones, mostly other sectors, by themselves.
    for (const [{ attributes }, base] of lights) {
      const mark = marksByPlace.get(placeKey(base));
      const light = lightOf(attributes);
      // Only the first light finds the field empty. A mark with three sector lights gets one in
      // `light`, and the other two become records of type "light" at the same position.
      if (mark && !mark.light) mark.light = light;
      else {
        // `lightOf` leaves out the height, so a light with its own record gets it here. A mark's
        // height comes from the mark's own attributes.
        const height = withoutEmpty({ height: numberOf(attributes.HEIGHT) });
        result.seamarks.push({ ...base, type: 'light', ...light, ...height });
      }
    }
  }
  return result;
}

function describe({ name, date, scale, coverage }: ChartedCell): ChartCell {
  return { name, date, scale, agency: name.slice(0, 2).toUpperCase(), coverage: coverage.area };
}

type Attributes = CellObject['attributes'];

/**
 * The fields that all kinds of records share. `name` is the object's own name, while `cell` is the
 * name of the cell that contains it.
 */
interface Base {
  id: string;
  cell: string;
  lat: number;
  lon: number;
  name?: string;
  info?: string;
}

/**
 * Six decimals are about 0.1 m of latitude. Rounding also lets a light and its mark share a
 * `placeKey` when their positions differ only by tiny fractions.
 */
const rounded = (degrees: number) => Math.round(degrees * 1e6) / 1e6;

function baseOf({ attributes, geometry }: CellObject, cell: string): Base {
  const { FIDN = 0, FIDS = 0, OBJNAM, INFORM } = attributes;
  const [lon = 0, lat = 0] = middleOf(geometry);
  // `>>> 0` reads the number as unsigned, so -1 becomes 4294967295, which has ten digits. Padding
  // keeps the parts of the id apart: FIDN 123456 and FIDS 78 in a cell whose name starts with "US"
  // give "US000012345600078".
  const number = String(Number(FIDN) >>> 0).padStart(10, '0');
  return {
    id: cell.slice(0, 2).toUpperCase() + number + String(FIDS).padStart(5, '0'),
    cell,
    lat: rounded(lat),
    lon: rounded(lon),
    ...withoutEmpty({ name: text(OBJNAM), info: text(INFORM) }),
  };
}

/**
 * Compares positions as text, which works only because both sides went through `rounded` in
 * `baseOf`.
 */
const placeKey = ({ lat, lon }: Pick<Base, 'lat' | 'lon'>) => `${lat},${lon}`;

const text = (value: string | number | undefined) => (value === undefined ? undefined : String(value).trim());

/** Removes the fields for which the cell has no value. */
function withoutEmpty<T extends object>(
  values: T,
): { [Name in keyof T]?: Exclude<T[Name], undefined | null> } {
  // Zero must stay, since a depth of 0 or a sector limit of 0 is a real value. A plain test for
  // truth would drop it.
  return Object.fromEntries(
    Object.entries(values).filter(([, value]) => value !== undefined && value !== null && value !== ''),
  ) as never;
}

/**
 * Text that isn't a number gives undefined rather than NaN, so that `withoutEmpty` removes the
 * field.
 */
const numberOf = (value: string | number | undefined) => {
  const number = value === undefined ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : undefined;
};

/**
 * Without codes this is an empty text, which `withoutEmpty` removes as well.
 */
const codesOf = (value: string | number | undefined) => s57Codes(value).join(',');

const lightOf = (attributes: Attributes): LightCodes =>
  withoutEmpty({
    litchr: numberOf(attributes.LITCHR),
    colour: codesOf(attributes.COLOUR),
    siggrp: text(attributes.SIGGRP),
    sigper: numberOf(attributes.SIGPER),
    valnmr: numberOf(attributes.VALNMR),
    sectr1: numberOf(attributes.SECTR1),
    sectr2: numberOf(attributes.SECTR2),
    litvis: codesOf(attributes.LITVIS),
    exclit: numberOf(attributes.EXCLIT),
    status: codesOf(attributes.STATUS),
  });

function seamark(type: SeamarkType, { attributes }: CellObject, base: Base): SeamarkRecord {
  return {
    ...base,
    type,
    ...withoutEmpty({
      catlam: numberOf(attributes.CATLAM),
      catcam: numberOf(attributes.CATCAM),
      boyshp: numberOf(attributes.BOYSHP),
      bcnshp: numberOf(attributes.BCNSHP),
      colour: codesOf(attributes.COLOUR),
      colpat: codesOf(attributes.COLPAT),
      height: numberOf(attributes.HEIGHT),
      category: s57List('CATSPM', attributes.CATSPM) ?? s57List('CATLMK', attributes.CATLMK),
    }),
  };
}

function danger(
  [type, category]: [WreckRecord['type'], string],
  { attributes }: CellObject,
  base: Base,
): WreckRecord {
  // Gathers the words in this fixed order and skips attributes without any, so the description has
  // no empty parts.
  const state = ['WATLEV', 'CONDTN', 'EXPSOU', 'STATUS'].flatMap((name) => {
    const words = s57List(name, attributes[name]);
    return words ? [words] : [];
  });
  return {
    ...base,
    type,
    ...withoutEmpty({
      depth: numberOf(attributes.VALSOU),
      depthQuality: s57List('QUASOU', attributes.QUASOU),
      posAccuracy: numberOf(attributes.HORACC),
      type_obj: s57List(category, attributes[category]),
      description: state.length > 0 ? joinWords(state) : undefined,
    }),
  };
}

/**
 * Joins each language separately: ["a", "x"] and ["b", "y"] become ["a; b", "x; y"].
 */
const joinWords = (words: readonly Words[]): Words => [
  words.map(([english]) => english).join('; '),
  words.map(([, french]) => french).join('; '),
];

function classWords([labelEn, labelFr, kind]: [string, string, string?], { attributes }: CellObject) {
  // For classes without a category attribute `kind` is undefined, and the field `category` is then
  // absent.
  return { labelEn, labelFr, ...withoutEmpty({ category: kind && s57List(kind, attributes[kind]) }) } as {
    labelEn: string;
    labelFr: string;
    category?: Words;
  };
}

/**
 * Coordinates keep GeoJSON's order, longitude first, and a polygon keeps all its rings, including
 * holes. A point needs no coordinates here because `Base` has its position.
 */
function shapeOf({ geometry }: CellObject): ChartShape {
  const pair = ([lon = 0, lat = 0]: Position): [number, number] => [rounded(lon), rounded(lat)];
  if (geometry.type === 'LineString') return { geom: 'line', coords: geometry.coordinates.map(pair) };
  if (geometry.type === 'Polygon') {
    return { geom: 'polygon', coords: geometry.coordinates.map((ring) => ring.map(pair)) };
  }
  return { geom: 'point' };
}

/** The yearly period in which an object applies, or else its whole period of validity. */
function season({ PERSTA, PEREND, DATSTA, DATEND }: Attributes): { season?: string } {
  // One end of a yearly period is enough to ignore the dates of validity. With only PERSTA
  // "--0501" the result is "--0501 → …", even if there is a DATEND.
  const [from, to] = PERSTA || PEREND ? [PERSTA, PEREND] : [DATSTA, DATEND];
  return from || to ? { season: `${from ?? '…'} → ${to ?? '…'}` } : {};
}

function rules({ attributes }: CellObject): ChartedRules {
  // An unknown code, as river charts have, must not look like no restriction.
  const restrictions = s57Codes(attributes.RESTRN).map(
    (code): Words => s57Words('RESTRN', code) ?? [`restriction ${code}`, `restriction ${code}`],
  );
  // `withoutEmpty` doesn't remove empty lists, hence the check of the length.
  return withoutEmpty({
    restrictions: restrictions.length > 0 ? restrictions : undefined,
    traffic: s57List('TRAFIC', attributes.TRAFIC),
    orient: numberOf(attributes.ORIENT),
    depth: numberOf(attributes.DRVAL1),
  });
}

/** "VHF0012, VHF0016" for "[VHF0012][VHF0016]". */
const channels = (value: string | number = '') =>
  String(value)
    .split(/[[\],;]/)
    .map((channel) => channel.trim())
    .filter(Boolean)
    .join(', ');

const services = ({ attributes }: CellObject): HarbourServices =>
  withoutEmpty({
    pilotDistrict: text(attributes.PILDST),
    comChannel: channels(attributes.COMCHA),
  });
