/*
 * Turns S-57 class codes, attribute codes and raw values into the English or French words of a
 * popup. The properties of one chart object go through shownAttributes, which drops what isn't
 * worth showing and puts the rest in order, and each resulting pair can then be worded by
 * formatEncAttributeValue. The two are tied together by null: the first uses it only for an
 * unknown clearance, and the second writes it as dashes. The label table serves both, since it
 * decides the rank of an attribute as well as its unit. Nothing here keeps state between calls.
 */
import { OVERHEAD } from '../../../common/encClasses';
import { s57Codes, s57Words } from '../../../common/s57Words';
import { formatNumber } from '../../core/i18n/format';
import { type ContentLanguage, contentLanguage } from '../../core/i18n/language';
import type { Text } from '../../core/i18n/texts';

/** Names of the object classes of S-57, the format of electronic charts. */
export const ENC_CLASS_NAMES: Readonly<Record<string, Text>> = {
  DEPARE: ['Depth Area', 'Zone de profondeur'],
  UNSARE: ['Unsurveyed Area', 'Zone non hydrographiée'],
  SOUNDG: ['Sounding', 'Sonde'],
  COALNE: ['Coastline', 'Trait de côte'],
  DEPCNT: ['Depth Contour', 'Isobathe'],
  BOYLAT: ['Lateral Buoy', 'Bouée latérale'],
  BOYCAR: ['Cardinal Buoy', 'Bouée cardinale'],
  BOYISD: ['Isolated Danger Buoy', 'Bouée de danger isolé'],
  BOYSAW: ['Safe Water Buoy', 'Bouée d’eaux saines'],
  BOYSPP: ['Special Buoy', 'Bouée spéciale'],
  BOYINB: ['Installation Buoy', 'Bouée d’installation'],
  BOYWTW: ['Waterway Buoy', 'Bouée fluviale'],
  LITFLT: ['Light Float', 'Flotteur lumineux'],
  LITVES: ['Light Vessel', 'Bateau-feu'],
  BCNLAT: ['Lateral Beacon', 'Balise latérale'],
  BCNCAR: ['Cardinal Beacon', 'Balise cardinale'],
  BCNISD: ['Isolated Danger Beacon', 'Balise de danger isolé'],
  BCNSAW: ['Safe Water Beacon', 'Balise d’eaux saines'],
  BCNSPP: ['Special Beacon', 'Balise spéciale'],
  BCNWTW: ['Waterway Beacon', 'Balise fluviale'],
  LIGHTS: ['Light', 'Feu'],
  WRECKS: ['Wreck', 'Épave'],
  OBSTRN: ['Obstruction', 'Obstruction'],
  UWTROC: ['Underwater Rock', 'Roche sous-marine'],
  OFSPLF: ['Offshore Platform', 'Plate-forme en mer'],
  PILPNT: ['Pile', 'Pieu'],
  PYLONS: ['Pylon or Bridge Pier', 'Pylône ou pile de pont'],
  FSHFAC: ['Fishing Gear', 'Pêcherie'],
  MARCUL: ['Marine Farm', 'Ferme marine'],
  LNDARE: ['Land Area', 'Zone terrestre'],
  RESARE: ['Restricted Area', 'Zone réglementée'],
  CTNARE: ['Caution Area', 'Zone de prudence'],
  DMPGRD: ['Dumping Ground', 'Zone de dépôt'],
  ACHARE: ['Anchorage', 'Mouillage'],
  TSSLPT: ['TSS Lane', 'Voie de DST'],
  BRIDGE: ['Bridge', 'Pont'],
  CBLOHD: ['Overhead Cable', 'Câble aérien'],
  PIPOHD: ['Overhead Pipe', 'Conduite aérienne'],
  CONVYR: ['Overhead Conveyor', 'Transporteur aérien'],
  FOGSIG: ['Fog Signal', 'Signal de brume'],
  MORFAC: ['Mooring', 'Installation d’amarrage'],
  DRGARE: ['Dredged Area', 'Zone draguée'],
  NAVLNE: ['Nav Line', 'Ligne de navigation'],
  PONTON: ['Pontoon', 'Ponton'],
  HULKES: ['Hulk', 'Navire désarmé'],
  FLODOC: ['Floating Dock', 'Dock flottant'],
  LOGPON: ['Floating Logs', 'Bois flottants'],
  OILBAR: ['Oil Barrier', 'Barrage antipollution'],
  GRIDRN: ['Gridiron', 'Gril de carénage'],
  CAUSWY: ['Causeway', 'Chaussée'],
  DAMCON: ['Dam', 'Barrage'],
  DYKCON: ['Dyke', 'Digue'],
  GATCON: ['Gate', 'Porte'],
  SLCONS: ['Shore Construction', 'Ouvrage côtier'],
};

/**
 * A class without an entry is shown by its code in both languages, so SBDARE becomes the pair
 * SBDARE, SBDARE and a caller doesn't have to handle a missing name.
 */
export const encClassName = (objectClass: string): Text =>
  ENC_CLASS_NAMES[objectClass] ?? [objectClass, objectClass];

/** Labels and units of the attributes of S-57. */
export const ENC_ATTRIBUTE_LABELS: Readonly<Record<string, { label: Text; unit?: string }>> = {
  OBJNAM: { label: ['Name', 'Nom'] },
  NOBJNM: { label: ['Name (nat.)', 'Nom (nat.)'] },
  DEPTH: { label: ['Depth', 'Profondeur'], unit: 'm' },
  DRVAL1: { label: ['Min depth', 'Prof. min'], unit: 'm' },
  DRVAL2: { label: ['Max depth', 'Prof. max'], unit: 'm' },
  VALDCO: { label: ['Contour', 'Isobathe'], unit: 'm' },
  VALSOU: { label: ['Sounding', 'Sonde'], unit: 'm' },
  VALNMR: { label: ['Range', 'Portée'], unit: 'NM' },
  COLOUR: { label: ['Colour', 'Couleur'] },
  BOYSHP: { label: ['Shape', 'Forme'] },
  CATLAM: { label: ['Category', 'Catégorie'] },
  CATCAM: { label: ['Cardinal', 'Cardinal'] },
  CATLIT: { label: ['Light type', 'Type de feu'] },
  LITCHR: { label: ['Character', 'Caractère'] },
  SIGPER: { label: ['Period', 'Période'], unit: 's' },
  SIGGRP: { label: ['Group', 'Groupe'] },
  RESTRN: { label: ['Restriction', 'Restriction'] },
  CATREA: { label: ['Area type', 'Type de zone'] },
  HEIGHT: { label: ['Height', 'Hauteur'], unit: 'm' },
  VERLEN: { label: ['Height from its foot', 'Hauteur depuis le pied'], unit: 'm' },
  VERCLR: { label: ['Clearance', 'Tirant d’air'], unit: 'm' },
  VERCSA: { label: ['Safe clearance', 'Tirant d’air de sécurité'], unit: 'm' },
  HORCLR: { label: ['Hor. clearance', 'Largeur libre'], unit: 'm' },
  WATLEV: { label: ['Water level', 'Niveau d’eau'] },
  STATUS: { label: ['Status', 'Statut'] },
  ORIENT: { label: ['Orientation', 'Orientation'], unit: '°' },
  SECTR1: { label: ['Sector start', 'Secteur début'], unit: '°' },
  SECTR2: { label: ['Sector end', 'Secteur fin'], unit: '°' },
  CATWRK: { label: ['Wreck type', 'Type d’épave'] },
  CATOBS: { label: ['Obstruction', 'Obstruction'] },
  CATFOG: { label: ['Fog signal', 'Signal brume'] },
  CATBRG: { label: ['Bridge type', 'Type de pont'] },
  CATCBL: { label: ['Cable type', 'Type de câble'] },
  CATPIP: { label: ['Pipe type', 'Type de conduite'] },
  CATCON: { label: ['Conveyor type', 'Type de transporteur'] },
  PRODCT: { label: ['Carries', 'Produit'] },
  CATPLE: { label: ['Pile type', 'Type de pieu'] },
  CATPYL: { label: ['Pylon type', 'Type de pylône'] },
  CATOFP: { label: ['Platform type', 'Type de plate-forme'] },
  CATFIF: { label: ['Gear', 'Engin'] },
  CATINB: { label: ['Buoy type', 'Type de bouée'] },
  CATDAM: { label: ['Dam type', 'Type de barrage'] },
  CATGAT: { label: ['Gate type', 'Type de porte'] },
  CATMFA: { label: ['Farmed', 'Élevage'] },
  CATSPM: { label: ['Purpose', 'Fonction'] },
  CATDPG: { label: ['Dumped', 'Dépôt'] },
  CATMOR: { label: ['Mooring type', 'Type d’amarrage'] },
  CONDTN: { label: ['Condition', 'État'] },
  NATSUR: { label: ['Surface', 'Nature du fond'] },
  QUASOU: { label: ['Quality', 'Qualité sonde'] },
  EXPSOU: { label: ['Exposure', 'Exposition'] },
  BCNSHP: { label: ['Beacon shape', 'Forme balise'] },
  CATSLC: { label: ['Construction', 'Construction'] },
  COLPAT: { label: ['Colour pattern', 'Motif couleur'] },
  EXCLIT: { label: ['Exhibition', 'Allumage'] },
  MLTYLT: { label: ['Multiplicity', 'Multiplicité'] },
  LITVIS: { label: ['Visibility', 'Visibilité'] },
  VERCCL: { label: ['Clearance, closed', 'Tirant d’air, fermé'], unit: 'm' },
  VERCOP: { label: ['Clearance, open', 'Tirant d’air, ouvert'], unit: 'm' },
  SIGSEQ: { label: ['Sequence', 'Séquence'], unit: 's' },
  INFORM: { label: ['Note', 'Remarque'] },
};

/** Internal attributes of the cell's records, which don't describe the object. */
const ENC_HIDDEN_ATTRIBUTES: ReadonlySet<string> = new Set(
  '_layer _seam PRIM GRUP OBJL RCID RVER RUIN AGEN FIDN FIDS'.split(' '),
);

/**
 * One of these is enough for the clearance to count as known. HORCLR isn't among them, so an
 * overhead object that only gives its horizontal clearance still gets an unknown VERCLR.
 */
const CLEARANCES = ['VERCLR', 'VERCSA', 'VERCCL', 'VERCOP'];

/**
 * Returns the attributes for a popup: the name, then those with a label, then the others. An overhead object without a clearance
 * gets one that is null, so that the popup shows it as unknown.
 */
export function shownAttributes(
  properties: Readonly<Record<string, unknown>>,
): [name: string, value: unknown][] {
  // A lower rank comes first. With SCAMIN, COLOUR and OBJNAM as input, the ranks are 2, 1 and 0,
  // which gives OBJNAM, COLOUR, SCAMIN. Adding a label to the table therefore also moves that
  // attribute up in the popup.
  const rank = (name: string) => {
    if (name === 'OBJNAM') return 0;
    return name in ENC_ATTRIBUTE_LABELS ? 1 : 2;
  };
  // Only null and undefined count as absent, so a depth of 0 or an empty text stays. Because nulls
  // go here, the one null that can be in the result is the clearance added below.
  const attributes = Object.entries(properties).filter(
    ([name, value]) => value !== null && value !== undefined && !ENC_HIDDEN_ATTRIBUTES.has(name),
  );
  // This looks at the filtered list, not at the properties, so a VERCLR that is stored as null
  // counts as missing and is added again once, not twice.
  const hasClearance = attributes.some(([name]) => CLEARANCES.includes(name));
  // The class has to be read from the properties, because _layer is hidden and has already been
  // filtered out of the list. The push comes before sorting, so that VERCLR ranks with the
  // labelled attributes: CATCBL and SCAMIN become CATCBL, VERCLR, SCAMIN.
  if (OVERHEAD.has(String(properties._layer)) && !hasClearance) attributes.push(['VERCLR', null]);
  // Sorting is stable, so attributes of equal rank keep the order they have in the properties. It
  // happens in place, but on the new array that filter made, so the caller's object isn't changed.
  return attributes.sort(([a], [b]) => rank(a) - rank(b));
}

/** Formats a value in words and with its unit: "red, white", "12.5 m". Codes without a name stay as they are. */
export function formatEncAttributeValue(
  attribute: string,
  value: unknown,
  language: ContentLanguage = contentLanguage(),
): string {
  // This has to come before the conversions below, which would write the word "null" and add the
  // unit to it.
  if (value === null) return '--';
  const codes = s57Codes(value);
  // A single named code is enough to treat the whole value as a list of codes. This also covers
  // plain numbers: LITCHR 2 becomes "flashing", while 99 has no name and falls through to be
  // formatted as a number.
  if (codes.some((code) => s57Words(attribute, code))) {
    // The words come as a pair, English first; a language other than French gets English. No unit
    // is added on this path.
    return codes.map((code) => s57Words(attribute, code)?.[language === 'fr' ? 1 : 0] ?? code).join(', ');
  }
  // A list whose codes have no names loses its brackets and quotes, so '[ "2", "7" ]' becomes "2,
  // 7". It returns before the unit is looked up.
  if (/^\[.*\]$/.test(String(value))) return codes.join(', ');
  // Only real numbers get the decimal mark of the language: 2.5 is "2,5" in French. Text stays as
  // it is, so a buoy named "2" keeps its name.
  const text = typeof value === 'number' ? formatNumber(value, undefined, language) : String(value);
  const unit = ENC_ATTRIBUTE_LABELS[attribute]?.unit;
  return unit ? `${text} ${unit}` : text;
}
