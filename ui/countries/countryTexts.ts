/*
 * Holds the wording for the country guides, checklists and lists, grouped by where it is used.
 * Each text is a pair, English first and French second, and swapping the two would show the wrong
 * language without any error. Names in double braces are placeholders that the caller fills in, so
 * both languages must use the same ones, though their place in the sentence may differ. A text
 * that depends on a number has the forms `one` and `other`, each a pair again. Code refers to the
 * texts by key, so wording can change freely while a renamed key has to be changed at its users
 * too.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * Names of the papers, tied to their rules in `clearance.ts`. Whether a paper is required, and for
 * which countries, is decided there. The ids of stored ticks are written there as well:
 * `registration` becomes `doc-registration`. Rewording a name therefore leaves the ticks valid.
 */
export const documents = defineTexts({
  registration: ["Ship's Registration Certificate", 'Certificat d’immatriculation du navire'],
  liability: ['Proof of Insurance (Third Party)', 'Attestation d’assurance (responsabilité civile)'],
  passports: ['Passports (all crew)', 'Passeports (tout l’équipage)'],
  crewList: ['Crew List', 'Liste d’équipage'],
  lastClearance: ['Last Port Clearance (zarpe)', 'Clearance du dernier port (zarpe)'],
  radio: ["Ship's Radio Licence", 'Licence radio du navire'],
  competence: ['Certificate of Competence', 'Certificat de compétence'],
  health: ['Health Declaration', 'Déclaration sanitaire'],
  vat: ['VAT Certificate', 'Certificat de TVA'],
});

/**
 * Additions for some of the papers. Sharing a key with `documents` links nothing by itself:
 * `clearance.ts` sets each note by hand. The VAT certificate isn't a required paper, so its note
 * never reaches the items of the checklist.
 */
export const documentNotes = defineTexts({
  crewList: ['Names, nationalities, passport numbers', 'Noms, nationalités, numéros de passeport'],
  lastClearance: ['From previous country', 'Du pays précédent'],
  competence: ["Captain's licence", 'Permis du capitaine'],
  vat: ['EU-flagged vessels', 'Navires sous pavillon UE'],
});

/**
 * Mixes the labels of checklist items with the wording around them. A new label here adds no item:
 * `buildClearanceChecklist` names each one, with its id and category. It uses `cruisingPermit`
 * just for countries that need a permit. `{{documents}}` takes a list of papers already in the
 * reader's language, and `{{date}}` a date already formatted.
 */
export const checklist = defineTexts({
  title: ['Pre-arrival Checklist', 'Liste de vérification avant arrivée'],
  reset: ['Reset checklist', 'Réinitialiser la liste'],
  wasReset: ['Checklist reset', 'Liste de vérification réinitialisée'],
  sometimes: ['Sometimes also: {{documents}}', 'Parfois aussi : {{documents}}'],
  tickedOn: ['Last ticked {{date}}', 'Cochée le {{date}}'],
  earlier: [
    'Some of these were ticked on {{date}}. For a new visit, reset the checklist.',
    'Des cases ont été cochées le {{date}}. Pour une nouvelle escale, réinitialisez la liste.',
  ],
  fromOutside: [
    'For arrivals from outside Schengen. From within it, there is normally no Q flag and no stamp.',
    'Pour qui arrive de l’extérieur de Schengen. À l’intérieur, en règle générale, ni pavillon Q ni tampon.',
  ],
  customsRemain: [
    'For arrivals from outside Schengen. From within it passports get no stamp, but the customs rules hold.',
    'Pour qui arrive de l’extérieur de Schengen. Depuis l’intérieur, pas de tampon, mais les règles de douane s’appliquent.',
  ],
  qFlag: ['Fly Q flag on arrival', 'Hisser le pavillon Q à l’arrivée'],
  vhf: ['Call port control on VHF', 'Appeler le contrôle du port en VHF'],
  stayAboard: ['Crew stays aboard until cleared', 'L’équipage reste à bord jusqu’à la clearance'],
  customsDeclaration: ['Customs declaration completed', 'Déclaration de douane remplie'],
  storesList: ['Stores list prepared', 'Liste des provisions préparée'],
  passportsStamped: ['Passports stamped', 'Passeports tamponnés'],
  crewListSubmitted: ['Crew list submitted', 'Liste d’équipage remise'],
  cruisingPermit: ['Cruising permit obtained', 'Permis de croisière obtenu'],
});

/**
 * Headings for the checklist's groups. The keys are the members of `ClearanceCategory`, so a
 * category can serve directly as the key; a new category needs a heading here under the same name.
 */
export const categories = defineTexts({
  documents: ['Documents usually asked for', 'Documents demandés en général'],
  procedures: ['Procedures', 'Procédures'],
  customs: ['Customs', 'Douanes'],
  immigration: ['Immigration', 'Immigration'],
});

/** What the search says about a country or port that it has found. */
export const searchResults = defineTexts({
  country: ['Country', 'Pays'],
  port: ['Port of entry · {{country}}', 'Port d’entrée · {{country}}'],
});

/**
 * `region` labels both the filter and one of the orders. `ports` is used from a count of 1
 * upwards, giving "1 port" or "4 ports"; a count of 0 takes `noPorts` instead, so neither form has
 * to read well with zero.
 */
export const lists = defineTexts({
  search: ['Search country or port...', 'Rechercher un pays ou un port...'],
  none: ['No countries match your search', 'Aucun pays ne correspond à votre recherche'],
  region: ['Region', 'Région'],
  byPorts: ['Ports', 'Ports'],
  ports: { one: ['{{count}} port', '{{count}} port'], other: ['{{count}} ports', '{{count}} ports'] },
  noPorts: ['no port of entry known', 'aucun port d’entrée connu'],
  permit: ['Permit required', 'Permis requis'],
});

/** In the card of a harbour. */
export const inCards = defineTexts({
  formalities: ['Formalities: {{country}}', 'Formalités : {{country}}'],
  portOfEntry: [
    'Yachts clear in here, as far as known.',
    'Les voiliers font leur clearance ici, pour autant qu’on sache.',
  ],
});

/**
 * `{{age}}` must be a bare duration, such as "5 min". The sentence supplies "ago" after it in
 * English and "il y a" before it in French, so an age that already had such words would repeat
 * them.
 */
export const webcams = defineTexts({
  title: ['Nearby Webcams', 'Webcams à proximité'],
  loading: ['Nearby Webcams...', 'Webcams à proximité...'],
  taken: ['Updated {{age}} ago', 'Mise à jour il y a {{age}}'],
});

/**
 * The keys name states, but the text for `speaking` names an action: while the summary is being
 * read out, the label offers to stop it.
 */
export const briefing = defineTexts({
  idle: ['Voice summary', 'Résumé vocal'],
  writing: ['Generating summary…', 'Génération du résumé…'],
  speaking: ['Stop', 'Arrêter'],
});

export const photos = defineTexts({
  enlarge: ['Enlarge', 'Agrandir'],
  previous: ['Previous photo', 'Photo précédente'],
  next: ['Next photo', 'Photo suivante'],
});

/**
 * `allPorts` has no singular form, so it reads well only for two ports or more. The accuracy given
 * in `positions` is the same as that noted on `PortOfEntry`, and fits the waypoints that
 * `addPortToRoute` marks as approximate; keep them in step if the data gets better. `climate`
 * takes the month first in both languages, so the month has to suit the start of a line.
 */
export const page = defineTexts({
  portsOfEntry: ['Ports of Entry', 'Ports d’entrée'],
  portOfEntry: ['Port of entry', 'Port d’entrée'],
  asFarAsKnown: [
    'Where yachts clear in, as far as known. Ask the authorities before you sail.',
    'Où les voiliers font leur clearance, pour autant qu’on sache. Renseignez-vous auprès des autorités avant de partir.',
  ],
  positions: [
    'Positions are accurate to about a mile: use your chart for the approach.',
    'Positions à un mille près environ : l’accès se lit sur votre carte.',
  ],
  allPorts: ['Show all {{count}} ports', 'Montrer les {{count}} ports'],
  addToRoute: ['Add {{name}} to route', 'Ajouter {{name}} à la route'],
  formalities: ['Formalities', 'Formalités'],
  // Two dates, because the texts about the countries are newer than the rules that they are based on.
  written: [
    'Written in December 2026, as the rules stood in 2025.',
    'Écrit en décembre 2026, selon les règles de 2025.',
  ],
  climate: ['{{month}} off {{port}}', '{{month}} devant {{port}}'],
  noClimate: ['No ship has reported the weather there.', 'Aucun navire n’y a relevé le temps.'],
  storms: ['Tropical storms', 'Tempêtes tropicales'],
  stormsNow: [
    'Tropical storms are possible in {{month}}.',
    'Des tempêtes tropicales sont possibles en {{month}}.',
  ],
  time: ['Local time', 'Heure locale'],
  currency: ['Currency', 'Monnaie'],
  electricity: ['Electricity', 'Électricité'],
  buoyage: ['Buoyage', 'Balisage'],
  idd: ['Calling code', 'Indicatif'],
  emergency: ['Emergency', 'Urgences'],
  seaRescue: ['rescue at sea {{number}}', 'secours en mer {{number}}'],
  permit: ['Permit', 'Permis'],
  permitNeeded: ['Permit required for the boat', 'Permis requis pour le bateau'],
  websites: ['Authorities', 'Autorités'],
});

/** Notes on storm seasons, by the keys used in the data. */
export const stormNotes = defineTexts({
  atlantic: ['on the Atlantic and Gulf coasts', 'sur les côtes de l’Atlantique et du Golfe'],
  rarely: ['rarely', 'rarement'],
  allYear: ['possible all year', 'possibles toute l’année'],
  north: ['in the north', 'dans le nord'],
});
