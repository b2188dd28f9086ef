import { defineTexts } from '../../core/i18n/texts';

/** The protection of an anchorage from wind and sea. */
export const protection = defineTexts({
  title: ['Anchorage Protection', 'Protection mouillage'],
  analyzing: ['Analyzing protection...', 'Analyse de la protection...'],
  unavailable: ['Protection unavailable', 'Protection indisponible'],
  onLand: [
    'The built-in coast and the terrain data both call this place land.',
    'La côte intégrée et les données de relief situent toutes deux cet endroit à terre.',
  ],
  noWind: ['The wind here isn’t known.', 'Le vent n’est pas connu ici.'],
  now: ['Now', 'Maint.'],
  lowest: ['Lowest, {{time}}', 'Minimum, {{time}}'],
  lowestNow: ['Lowest of 24 h: now', 'Minimum sur 24 h : maintenant'],
  knownFor: [
    'Known for {{known}} of the next {{hours}} hours only.',
    'Connu pour {{known}} des {{hours}} prochaines heures seulement.',
  ],
  seaUnknown: [
    'The sea here isn’t known: the wind counts alone.',
    'La mer n’est pas connue ici : seul le vent compte.',
  ],
  rolling: ['A sea of {{height}} m comes in: {{time}}', 'Une mer de {{height}} m entre : {{time}}'],
  limits: [
    'Land within 3 km is all that counts here: no reefs, moles, depth or holding ground.',
    'Seule la terre à moins de 3 km compte ici : ni récifs, ni digues, ni profondeur, ni tenue du fond.',
  ],
  ownPosition: ['Judged where the boat lies.', 'Évalué là où se trouve le bateau.'],
  sidesAndHours: ['Sides, and the next 24 h', 'Secteurs, et les 24 h à venir'],
  openAll: ['Open on all sides', 'Ouvert de tous côtés'],
  openNone: ['Land on all sides', 'Terre de tous côtés'],
  openTo: ['Open: {{sides}}', 'Ouvert : {{sides}}'],
  protected: ['Protected', 'Protégé'],
  exposed: ['Exposed', 'Exposé'],
  hours: ['Hours, UTC', 'Heures, UTC'],
  refresh: ['Refresh', 'Actualiser'],
});
