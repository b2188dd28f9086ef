import { defineTexts } from '../../core/i18n/texts';

/** What to do first, for sailors who are new to the program. */
export const nextStep = defineTexts({
  begin: ['Where do you want to sail?', 'Où voulez-vous naviguer ?'],
  howToBegin: [
    'Type the name of your harbour, or right-click the water to set your first waypoint.',
    'Tapez le nom de votre port, ou faites un clic droit sur l’eau pour poser votre premier waypoint.',
  ],
  howToBeginByFinger: [
    'Type the name of your harbour, or hold a finger on the water to set your first waypoint.',
    'Tapez le nom de votre port, ou appuyez longuement sur l’eau pour poser votre premier waypoint.',
  ],
  findHarbour: ['Type your harbour', 'Taper le nom du port'],
  goOn: ['Where to from there?', 'Et de là, vers où ?'],
  howToGoOn: [
    'Type the name of the next harbour, or right-click the water to set the next waypoint.',
    'Tapez le nom du port suivant, ou faites un clic droit sur l’eau pour poser le waypoint suivant.',
  ],
  howToGoOnByFinger: [
    'Type the name of the next harbour, or hold a finger on the water to set the next waypoint.',
    'Tapez le nom du port suivant, ou appuyez longuement sur l’eau pour poser le waypoint suivant.',
  ],
  findNextHarbour: ['Type the next harbour', 'Taper le port suivant'],
  passageIsSet: [
    'Your route is on the chart. Its weather and its dangers are under "Routes".',
    'Votre route est sur la carte. Sa météo et ses dangers sont sous « Routes ».',
  ],
  planTrip: ['Plan a trip from here', 'Préparer une sortie depuis ici'],
  openRoute: ['Open the route', 'Ouvrir la route'],
});
