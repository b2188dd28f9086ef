/*
 * Holds the wording of the chart catalogue, each text as an English and French pair. It covers the
 * search and sort controls, the labels on a chart and the messages about downloads and
 * suggestions.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Names in double braces, such as `{{reason}}` and `{{name}}`, are placeholders and have to be
 * spelt the same in both languages. `count` has none: it is only the words, so the number has to
 * be shown beside it. `gone` is for a file that the publisher has withdrawn, `failed` names the
 * chart that couldn't be downloaded.
 */
export const catalog = defineTexts({
  title: ['Chart catalogue', 'Catalogue de cartes'],
  externalHint: [
    'Open link, download .mbtiles, then import it above.',
    'Ouvrez le lien, téléchargez le .mbtiles, puis importez-le ci-dessus.',
  ],
  suggested: ['Suggested for your route', 'Suggérées pour votre route'],
  noneSuggested: [
    'The catalogue has no charts for your route.',
    'Le catalogue n’a pas de cartes pour votre route.',
  ],
  indexFailed: [
    'NOAA’s current list of charts can’t be read: {{reason}}',
    'La liste actuelle des cartes de la NOAA est illisible : {{reason}}',
  ],
  searchPlaceholder: ['Search catalog...', 'Rechercher dans le catalogue...'],
  clearSearch: ['Clear the search', 'Effacer la recherche'],
  source: ['Source', 'Source'],
  allSources: ['All sources', 'Toutes les sources'],
  sort: ['Sort by', 'Trier par'],
  sortRegion: ['Region', 'Région'],
  sortName: ['Name', 'Nom'],
  sortSize: ['Size', 'Taille'],
  sortSource: ['Source', 'Source'],
  count: ['charts available', 'cartes disponibles'],
  download: ['Download chart', 'Télécharger la carte'],
  noPage: ['No known address', 'Adresse inconnue'],
  open: ['Open page', 'Ouvrir la page'],
  convert: ['Convert', 'Convertir'],
  onBoard: ['On board', 'À bord'],
  paid: ['paid', 'payant'],
  downloading: ['Downloading...', 'Téléchargement...'],
  failed: ['{{name}} could not be downloaded', '{{name}} n’a pas pu être téléchargée'],
  gone: [
    'The publisher no longer has this file. Its page shows what has replaced it.',
    'L’éditeur n’a plus ce fichier. Sa page montre ce qui le remplace.',
  ],
});
