import { s57Codes, s57Words } from '../../../common/s57Words';
import { formatNumber } from '../../core/i18n/format';
import { type ContentLanguage, contentLanguage } from '../../core/i18n/language';
import type { Text } from '../../core/i18n/texts';

/** What the classes of chart objects are called. */
export const ENC_CLASS_NAMES: Readonly<Record<string, Text>> = {
  DEPARE: ['Depth Area', 'Zone de profondeur'],
  UNSARE: ['Unsurveyed Area', 'Zone non hydrographiée'],
  SOUNDG: ['Sounding', 'Sonde'],
  COALNE: ['Coastline', 'Trait de côte'],
  DEPCNT: ['Depth Contour', 'Isobathe'],
  BOYLAT: ['Lateral Buoy', 'Bouée latérale'],
  BOYCAR: ['Cardinal Buoy', 'Bouée cardinale'],
  BCNLAT: ['Lateral Beacon', 'Balise latérale'],
  LIGHTS: ['Light', 'Feu'],
  WRECKS: ['Wreck', 'Épave'],
  OBSTRN: ['Obstruction', 'Obstruction'],
  UWTROC: ['Underwater Rock', 'Roche sous-marine'],
  LNDARE: ['Land Area', 'Zone terrestre'],
  RESARE: ['Restricted Area', 'Zone réglementée'],
  ACHARE: ['Anchorage', 'Mouillage'],
  TSSLPT: ['TSS Lane', 'Voie de DST'],
  BRIDGE: ['Bridge', 'Pont'],
  FOGSIG: ['Fog Signal', 'Signal de brume'],
  MORFAC: ['Mooring', 'Mouillage'],
  DRGARE: ['Dredged Area', 'Zone draguée'],
  NAVLNE: ['Nav Line', 'Ligne de navigation'],
  PONTON: ['Pontoon', 'Ponton'],
  SLCONS: ['Shore Construction', 'Ouvrage côtier'],
};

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
  VERCLR: { label: ['Clearance', 'Tirant d’air'], unit: 'm' },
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
  CATMOR: { label: ['Mooring type', 'Type mouillage'] },
  CONDTN: { label: ['Condition', 'État'] },
  NATSUR: { label: ['Surface', 'Nature du fond'] },
  QUASOU: { label: ['Quality', 'Qualité sonde'] },
  EXPSOU: { label: ['Exposure', 'Exposition'] },
  BCNSHP: { label: ['Beacon shape', 'Forme balise'] },
  CATSLC: { label: ['Construction', 'Construction'] },
  COLPAT: { label: ['Colour pattern', 'Motif couleur'] },
  EXCLIT: { label: ['Exhibition', 'Exhibition'] },
  MLTYLT: { label: ['Multiplicity', 'Multiplicité'] },
  LITVIS: { label: ['Visibility', 'Visibilité'] },
  VERCCL: { label: ['Clearance, closed', 'Tirant d’air, fermé'], unit: 'm' },
  VERCOP: { label: ['Clearance, open', 'Tirant d’air, ouvert'], unit: 'm' },
  SIGSEQ: { label: ['Sequence', 'Séquence'], unit: 's' },
  INFORM: { label: ['Note', 'Remarque'] },
};

/** What keeps the cell's records in order, and says nothing of the sea. */
const ENC_HIDDEN_ATTRIBUTES: ReadonlySet<string> = new Set(
  '_layer _seam PRIM GRUP OBJL RCID RVER RUIN AGEN FIDN FIDS'.split(' '),
);

/** The attributes that a popup tells: the name, then those that have a label, then the others. */
export function shownAttributes(
  properties: Readonly<Record<string, unknown>>,
): [name: string, value: unknown][] {
  const place = (name: string) => (name === 'OBJNAM' ? 0 : name in ENC_ATTRIBUTE_LABELS ? 1 : 2);
  return Object.entries(properties)
    .filter(([name, value]) => value !== null && value !== undefined && !ENC_HIDDEN_ATTRIBUTES.has(name))
    .sort(([a], [b]) => place(a) - place(b));
}

/** A value in words and with its unit: "red, white", "12.5 m". A code without a name stays as it is. */
export function formatEncAttributeValue(
  attribute: string,
  value: unknown,
  language: ContentLanguage = contentLanguage(),
): string {
  const codes = s57Codes(value);
  if (codes.some((code) => s57Words(attribute, code))) {
    return codes.map((code) => s57Words(attribute, code)?.[language === 'fr' ? 1 : 0] ?? code).join(', ');
  }
  if (/^\[.*\]$/.test(String(value))) return codes.join(', ');
  const text = typeof value === 'number' ? formatNumber(value, undefined, language) : String(value);
  const unit = ENC_ATTRIBUTE_LABELS[attribute]?.unit;
  return unit ? `${text} ${unit}` : text;
}
