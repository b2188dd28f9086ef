import { defineTexts } from '../../core/i18n/texts';

/** The protection of an anchorage from wind and sea. */
export const protection = defineTexts({
  title: ['Anchorage Protection', 'Protection mouillage'],
  analyzing: ['Analyzing protection...', 'Analyse de la protection...'],
  unavailable: ['Protection unavailable', 'Protection indisponible'],
  onLand: [
    'The built-in coastline and the terrain data both show land here.',
    'Le trait de côte intégré et les données de relief indiquent tous deux la terre ici.',
  ],
  noWind: ['The wind here isn’t known.', 'Le vent n’est pas connu ici.'],
  air: ['air {{temperature}}', 'air {{temperature}}'],
  water: ['water {{temperature}}', 'eau {{temperature}}'],
  period: ['every {{seconds}}', 'toutes les {{seconds}}'],
  now: ['Now', 'Maint.'],
  lowest: ['Lowest, {{time}}', 'Minimum, {{time}}'],
  lowestNow: ['Lowest of 24 h: now', 'Minimum sur 24 h : maintenant'],
  knownFor: [
    'Known for {{known}} of the next {{hours}} hours only.',
    'Connu pour {{known}} des {{hours}} prochaines heures seulement.',
  ],
  seaUnknown: [
    'The sea state here isn’t known: only the wind counts.',
    'La mer n’est pas connue ici : seul le vent compte.',
  ],
  rolling: ['Waves of {{height}} m come in: {{time}}', 'Des vagues de {{height}} m entrent : {{time}}'],
  limits: [
    'Wind and swell may come from up to 20° beside the forecast. Only land within 3 km is considered here, not reefs, moles, depth or holding ground.',
    'Vent et houle peuvent venir jusqu’à 20° à côté de la prévision. Seule la terre à moins de 3 km est prise en compte, pas les récifs, les digues, la profondeur ni la tenue du fond.',
  ],
  ownPosition: ['Assessed at the boat’s position.', 'Évalué à la position du bateau.'],
  sidesAndHours: ['Sides, and the next 24 h', 'Secteurs, et les 24 h à venir'],
  openAll: ['Open on all sides', 'Ouvert de tous côtés'],
  openNone: ['Land on all sides', 'Terre de tous côtés'],
  openTo: ['Open: {{sides}}', 'Ouvert : {{sides}}'],
  protected: ['Protected', 'Protégé'],
  exposed: ['Exposed', 'Exposé'],
  hours: ['Hours, UTC', 'Heures, UTC'],
  refresh: ['Refresh', 'Actualiser'],
});
