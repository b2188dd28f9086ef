/*
 * Holds the logbook's wording in English and French, from tab names and buttons to warnings and
 * ship detections. Each key has a pair of texts, and defineTexts turns the table into the object
 * that other modules import. Some texts have placeholders in double braces, which take their
 * values when the text is shown.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The order within a pair carries the language: English first, French second. Swapping them would
 * go unnoticed by the type checker, as both are strings. A placeholder must have the same name in
 * both texts: with a bearing of 40, darkVessel reads “Ship at 40° without AIS” and “Navire au 40°
 * sans AIS”. Texts such as “REC” are repeated even where the languages agree, so that the pair
 * stays complete.
 */
export const logbook = defineTexts({
  tab: ['Log', 'Journal'],
  tabDesc: ['Automatic and official logbook', 'Journal de bord automatique et officiel'],
  tabAuto: ['Auto', 'Auto'],
  tabOfficial: ['Official', 'Officiel'],
  title: ['Logbook', 'Journal de bord'],
  recording: ['REC', 'REC'],
  lacksPosition: [
    'The boat’s position is unknown: nothing is logged until the next position.',
    'La position du bateau est inconnue : rien n’est noté jusqu’à la prochaine position.',
  ],
  lacksFix: [
    'No fix: new entries have the position by dead reckoning.',
    'Pas de point GPS : les nouvelles entrées ont la position estimée.',
  ],
  onlySimulated: [
    'The position on the chart is simulated: nothing is logged until the real boat’s position is known.',
    'La position sur la carte est simulée : rien n’est noté tant que celle du vrai bateau est inconnue.',
  ],
  interrupted: [
    'The logbook isn’t recording: nothing was logged for more than a day after {{date}}. Is the boat still on that crossing?',
    'Le journal n’enregistre pas : rien n’a été noté pendant plus d’un jour après le {{date}}. Le bateau fait-il encore cette traversée ?',
  ],
  continue: ['Continue the crossing', 'Continuer la traversée'],
  reckoned: ['DR ±{{error}} NM', 'estime ±{{error}} NM'],
  interval: ['Interval', 'Intervalle'],
  start: ['Start', 'Démarrer'],
  stop: ['Stop', 'Arrêter'],
  clear: ['Clear logbook', 'Effacer le journal'],
  clearQuestion: [
    'All entries of all crossings are deleted.',
    'Toutes les entrées sont supprimées, pour toutes les traversées.',
  ],
  cleared: ['Logbook cleared', 'Journal effacé'],
  keep: ['Keep it', 'Conserver'],
  empty: [
    'No entries yet. Record your navigation to log position, weather and speed — then replay your crossings in immersive mode, keep the official logbook and export your tracks.',
    'Aucune entrée. Enregistrez votre navigation pour noter position, météo et vitesse, puis rejouez vos traversées en mode immersif, tenez le journal de bord officiel et exportez vos traces.',
  ],
  apparent: ['apparent', 'apparent'],
  forecast: ['forecast', 'prévu'],
  shipDetection: ['Detection', 'Détection'],
  darkVessel: ['Ship at {{bearing}}° without AIS', 'Navire au {{bearing}}° sans AIS'],
  reading: ['Reading the logbook…', 'Lecture du journal…'],
  failed: ['The logbook can’t be read', 'Le journal est illisible'],
});
