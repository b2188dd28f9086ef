/*
 * Holds the English and French wording for chart objects, grouped by the card, legend or popup
 * that needs it. defineTexts turns each table into texts that components pass to t. Each wording
 * is a pair, English first, and a placeholder in double braces needs the same name in both
 * languages, since the caller fills it by name.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The forms one and other are named after the standard plural categories. A count of 3 reads "3
 * chart cells".
 */
export const objectFacts = defineTexts({
  cells: {
    one: ['{{count}} chart cell', '{{count}} cellule de carte'],
    other: ['{{count}} chart cells', '{{count}} cellules de carte'],
  },
  source: ['Cell {{cell}} of {{date}}', 'Cellule {{cell}} du {{date}}'],
});

/**
 * Keys such as buoy_lateral, beacon_lateral and light equal the type of a seamark record, so
 * renaming one breaks the match with the data. The others are labels for single facts. With 45 and
 * 90, sector reads "from 45° to 90°".
 */
export const seamarks = defineTexts({
  category: ['Category', 'Catégorie'],
  buoy_lateral: ['Lateral buoy', 'Bouée latérale'],
  buoy_cardinal: ['Cardinal buoy', 'Bouée cardinale'],
  buoy_isolated: ['Isolated danger buoy', 'Bouée danger isolé'],
  buoy_safewater: ['Safe water buoy', 'Bouée eaux saines'],
  buoy_special: ['Special buoy', 'Bouée spéciale'],
  beacon_lateral: ['Lateral beacon', 'Balise latérale'],
  beacon_cardinal: ['Cardinal beacon', 'Balise cardinale'],
  beacon_isolated: ['Isolated danger beacon', 'Balise danger isolé'],
  beacon_safewater: ['Safe water beacon', 'Balise d’eaux saines'],
  beacon_special: ['Special beacon', 'Balise spéciale'],
  light: ['Light', 'Feu'],
  landmark: ['Landmark', 'Amer'],
  cardinal: ['Cardinal', 'Cardinale'],
  lateral: ['Lateral', 'Latérale'],
  colour: ['Colour', 'Couleur'],
  shape: ['Shape', 'Forme'],
  height: ['Height', 'Hauteur'],
  range: ['Range', 'Portée'],
  sector: ['from {{from}}° to {{to}}°', 'de {{from}}° à {{to}}°'],
});

/**
 * The first three name the kinds in the table of WrecksLayer, and the last five label the rows of
 * its card. depthUnknown stands in place of a figure in the line of facts, hence the lower case.
 */
export const wrecks = defineTexts({
  wreck: ['Wreck', 'Épave'],
  obstruction: ['Obstruction', 'Obstruction'],
  rock: ['Rock', 'Roche'],
  depth: ['Depth over it', 'Brassiage'],
  depthUnknown: ['depth unknown', 'brassiage inconnu'],
  depthQuality: ['Quality', 'Qualité'],
  posAccuracy: ['Position accuracy', 'Précision pos.'],
  type: ['Type', 'Type'],
  state: ['State', 'État'],
});

/**
 * Apart from title, the keys are S-57 classes, which featurePlaces also uses as the kind of a
 * place. They must keep the spelling of the data, and code that goes through them has to leave out
 * title.
 */
export const regLegend = defineTexts({
  title: ['Navigation Regulation', 'Réglementation'],
  RESARE: ['Restricted area', 'Zone de restriction'],
  ACHARE: ['Anchorage area', 'Zone de mouillage'],
  ACHBRT: ['Anchor berth', 'Poste de mouillage'],
  FAIRWY: ['Fairway', 'Chenal'],
  CBLARE: ['Submarine cable', 'Câbles sous-marins'],
  PIPARE: ['Pipeline area', 'Conduites sous-marines'],
  DMPGRD: ['Dumping ground', 'Zone de dépôt'],
  MARCUL: ['Marine farm', 'Ferme marine'],
  RECTRC: ['Recommended track', 'Voie recommandée'],
  NAVLNE: ['Navigation line', 'Ligne de navigation'],
  CGUSTA: ['Coastguard station', 'Sémaphore'],
  SPLARE: ['Seaplane area', 'Zone d’amerrissage'],
  LOCMAG: ['Magnetic anomaly', 'Anomalie magnétique'],
  ADMARE: ['Administrative area', 'Zone administrative'],
  ICEARE: ['Ice area', 'Zone de glace'],
  CTSARE: ['Cargo transshipment', 'Zone de transbordement'],
  MIPARE: ['Military practice area', 'Zone d’exercices militaires'],
  CTNARE: ['Caution area', 'Zone de prudence'],
  DISMAR: ['Distance mark', 'Marque de distance'],
});

/**
 * Follows the same scheme as regLegend, for the classes of harbour features. Apart from title, no
 * key occurs in both tables.
 */
export const portsLegend = defineTexts({
  title: ['Port Infrastructure', 'Infrastructures portuaires'],
  HRBARE: ['Harbour area', 'Zone portuaire'],
  HRBFAC: ['Harbour facility', 'Fonction portuaire'],
  BERTHS: ['Berth', 'Poste d’amarrage'],
  PILBOP: ['Pilot boarding', 'Embarquement pilote'],
  RSCSTA: ['Rescue station', 'Station de sauvetage'],
  SMCFAC: ['Small craft facility', 'Installation plaisance'],
  CRANES: ['Crane', 'Grue'],
  BUISGL: ['Port building', 'Bâtiment portuaire'],
  CHKPNT: ['Checkpoint', 'Poste de contrôle'],
  FLODOC: ['Floating dock', 'Dock flottant'],
  GRIDRN: ['Gridiron', 'Gril de carénage'],
  HULKES: ['Hulk', 'Navire désarmé'],
  OILBAR: ['Oil barrier', 'Barrage anti-pollution'],
});

/**
 * The texts reading and unread exist because an empty list of rules could otherwise be taken for
 * waters without rules, although charts are still loading or have failed.
 */
export const rules = defineTexts({
  title: ['Rules here', 'Règles à cet endroit'],
  reading: ['The charts’ rules are still being read.', 'Les règles des cartes sont en cours de lecture.'],
  unread: [
    'Some charts could not be read: there may be more rules here.',
    'Certaines cartes n’ont pas pu être lues : d’autres règles peuvent exister ici.',
  ],
});

/**
 * These are bare labels without placeholders, so a unit has to come with the value.
 */
export const areaFacts = defineTexts({
  category: ['Category', 'Catégorie'],
  restrictions: ['Restrictions', 'Restrictions'],
  traffic: ['Traffic', 'Trafic'],
  orientation: ['Orientation', 'Orientation'],
  depth: ['Min. depth', 'Profondeur min'],
  season: ['Season', 'Saison'],
  pilotDistrict: ['Pilotage area', 'District pilote'],
  vhf: ['VHF channel', 'Canal VHF'],
});
