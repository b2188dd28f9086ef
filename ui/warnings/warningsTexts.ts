/*
 * Holds the words for the warnings list, its filters and the state of its sources, and separately
 * the names of the waters. Each text is a pair, English first and French second. The table of
 * sources takes its names from `waters`, and the text `only` has a slot for such names. Texts that
 * depend on a number have the forms `one` and `other`.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The slots in double braces must have the same names in both languages and in both forms:
 * `loaded` needs `count` and `age` in all four texts. With a count of 3, `newest` reads "the
 * newest is 3 days old". The texts for a list without warnings differ for a reason: `empty` says
 * that there are none, `unknown` that a source hasn't answered, and `filtered` that some are
 * hidden. One in place of another would mislead a sailor. `texts.ts` in the same folder also
 * exports a `nav`, with other keys, so the import path decides which one is meant.
 */
export const nav = defineTexts({
  tabWarnings: ['Warnings', 'Avis'],
  tabDecoder: ['NAVTEX Decoder', 'Décodeur NAVTEX'],
  tabs: ['Warnings and NAVTEX', 'Avis et NAVTEX'],
  filters: ['Filters', 'Filtres'],
  refresh: ['Refresh', 'Rafraîchir'],
  all: ['All', 'Tous'],
  loading: ['Loading warnings...', 'Chargement des avis...'],
  empty: ['No active navigational warnings', 'Aucun avis de navigation actif'],
  only: ['Known only for: {{waters}}', 'Connus seulement pour : {{waters}}'],
  unknown: [
    'Not every source has answered: there may be warnings that aren’t listed here.',
    'Toutes les sources n’ont pas répondu : des avertissements peuvent manquer ici.',
  ],
  notHere: [
    'The chart shows waters whose warnings aren’t known',
    'La carte montre des eaux dont les avertissements sont inconnus',
  ],
  filtered: {
    one: ['{{count}} warning is hidden by the filters', '{{count}} avertissement est masqué par les filtres'],
    other: [
      '{{count}} warnings are hidden by the filters',
      '{{count}} avertissements sont masqués par les filtres',
    ],
  },
  see: ['See', 'Voir'],
  issued: ['Issued', 'Émis'],
  expires: ['Expires', 'Expire'],
  source: ['Source', 'Source'],
  number: ['Number', 'Numéro'],
  position: ['Position', 'Position'],
  positions: {
    one: ['{{count}} position', '{{count}} position'],
    other: ['{{count}} positions', '{{count}} positions'],
  },
  noPosition: ['Without a position on the chart', 'Sans position sur la carte'],
  noText: ['The source gives no text', 'La source ne donne pas de texte'],
  severity: ['Severity', 'Gravité'],
  age: ['Age', 'Ancienneté'],
  age30: ['30 d', '30 j'],
  age90: ['90 d', '90 j'],
  age365: ['1 yr', '1 an'],
  ageAll: ['No limit', 'Sans limite'],
  danger: ['DANGER', 'DANGER'],
  warning: ['WARNING', 'AVERTISSEMENT'],
  caution: ['CAUTION', 'PRUDENCE'],
  info: ['INFO', 'INFO'],
  sources: ['Sources', 'Sources'],
  noneElsewhere: [
    'For all other waters no list is available: listen to NAVTEX and to the coast stations.',
    'Pour toutes les autres eaux, aucune liste n’est disponible : écoutez le NAVTEX et les stations côtières.',
  ],
  loaded: {
    one: ['{{count}} warning, loaded {{age}} ago', '{{count}} avertissement, chargé il y a {{age}}'],
    other: ['{{count}} warnings, loaded {{age}} ago', '{{count}} avertissements, chargés il y a {{age}}'],
  },
  unreachable: ['can’t be reached', 'injoignable'],
  newest: {
    one: ['the newest is {{count}} day old', 'le plus récent date de {{count}} jour'],
    other: ['the newest is {{count}} days old', 'le plus récent date de {{count}} jours'],
  },
  noAddress: ['address no longer known', 'plus d’adresse connue'],
  partly: ['known for a part of the chart only', 'connus pour une partie de la carte seulement'],
  noSource: ['not known for these waters', 'inconnus pour ces eaux'],
});

/** The waters that each source covers. */
export const waters = defineTexts({
  northWestEurope: ['north-west Europe', 'Europe du Nord-Ouest'],
  norwegianArctic: ['Norwegian Arctic', 'Arctique norvégien'],
  portugal: ['Portugal, Azores, Madeira', 'Portugal, Açores, Madère'],
  americas: ['west Atlantic, east Pacific', 'Atlantique Ouest, Pacifique Est'],
  navareaII: ['eastern Atlantic (NAVAREA II)', 'Atlantique Est (NAVAREA II)'],
  franceCoasts: ['coasts of France', 'côtes de France'],
});
