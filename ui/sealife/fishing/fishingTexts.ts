/*
 * Holds the words of the fishing analysis as pairs, English first and French second. The model
 * takes its species labels from here, and the look of a score takes its class and moon names. A
 * name in double braces is a placeholder that the caller fills by that name, so both languages
 * must spell it alike.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The model reads these by key for its `label` fields; a new species needs an entry here as well
 * as its figures there.
 */
export const fishSpecies = defineTexts({
  tuna: ['Tuna', 'Thon'],
  mahi: ['Mahi-mahi', 'Coryphène'],
  mackerel: ['Mackerel', 'Maquereau'],
  seabass: ['Sea bass', 'Bar'],
  bonito: ['Bonito', 'Bonite'],
});

/**
 * `notRecorded` and `ifHere` match two states of the model's `isRecorded`: false, which leaves no
 * score, and null, where a score holds on condition that the species lives there. `front` is in cm
 * per 100 km while the model's slope is in m/km, a factor of 10,000: its minimum for a front,
 * 0.0002 m/km, reads as 2.
 */
export const fishing = defineTexts({
  popupTitle: ['Fishing analysis', 'Analyse pêche'],
  analyzing: ['Analyzing…', 'Analyse en cours…'],
  ashore: ['On land nothing is scored.', 'À terre, rien n’est noté.'],
  failed: ['The analysis has failed.', 'L’analyse a échoué.'],
  notRecorded: ['not recorded here', 'non recensé ici'],
  ifHere: ['{{score}} if it lives here', '{{score}} si l’espèce vit ici'],
  noScore: ['no score', 'sans note'],
  noTemperature: [
    'The water’s temperature isn’t known here: nothing is scored.',
    'La température de l’eau n’est pas connue ici : rien n’est noté.',
  ],
  unknown: ['Not known, and left out: {{what}}', 'Inconnu et laissé de côté : {{what}}'],
  depth: ['about {{depth}} m, not for navigation', 'environ {{depth}} m, pas pour la navigation'],
  front: ['∇SSH {{slope}} cm/100 km', '∇SSH {{slope}} cm/100 km'],
  disclaimer: [
    'Heuristic — local knowledge always trumps remote sensing.',
    'Heuristique — la connaissance locale prime toujours sur la télédétection.',
  ],
  sources: [
    'By Open-Meteo, Copernicus Marine, GEBCO, NOAA and OBIS.',
    'D’après Open-Meteo, Copernicus Marine, GEBCO, NOAA et OBIS.',
  ],
  moonNow: ['Moon', 'Lune'],
  budget: [
    'Fishing requests today (Copernicus and GEBCO): {{count}} / {{budget}}',
    'Requêtes pêche du jour (Copernicus et GEBCO) : {{count}} / {{budget}}',
  ],
  drawZone: ['Draw zone', 'Dessiner une zone'],
  drawRedraw: ['Redraw zone', 'Redessiner la zone'],
  drawCancel: ['Cancel drawing', 'Annuler le dessin'],
  zoneIsOld: [
    'The zone shows {{day}}. Redraw it for today.',
    'La zone montre le {{day}} : redessinez-la pour aujourd’hui.',
  ],
  clearZone: ['Clear zone', 'Effacer la zone'],
  scanning: ['Scanning the zone: {{done}} of {{all}}', 'Balayage de la zone : {{done}} sur {{all}}'],
  outOfSeason: ['out of season', 'hors saison'],
  openInAtlas: ['Open in atlas', 'Ouvrir dans l’atlas'],
  drawHint: ['Drag on the map to define the heatmap area', 'Glissez sur la carte pour définir la zone'],
  zoneHint: [
    'Click a cell for details · toggle species to recolor instantly',
    'Cliquez sur une case pour le détail · changez d’espèces pour recolorer aussitôt',
  ],
  clickHint: [
    'Click the sea to score species — or draw a zone for a heatmap',
    'Cliquez en mer pour noter les espèces — ou dessinez une zone',
  ],
});

/**
 * Names for the inputs that a score can do without. Water temperature is not among them, because
 * without it there is no score at all; `noTemperature` above says so.
 */
export const factors = defineTexts({
  chl: ['plankton', 'plancton'],
  depth: ['depth', 'profondeur'],
  ssh: ['fronts', 'fronts'],
  mhw: ['heatwaves', 'vagues de chaleur'],
  recorded: ['whether they live here', 'leur présence ici'],
});

/**
 * The keys are those of the model's `FishingDriver`, so a new driver needs its words here. `sst`
 * applies above a temperature factor of 0.8 and `sstHostile` below 0.25; in between, neither does.
 * For sea bass, hostile means more than about 3.3 °C outside 13 to 20 °C.
 */
export const drivers = defineTexts({
  sst: ['SST match', 'Température favorable'],
  sstHostile: ['Water too cold or too warm', 'Eau trop froide ou trop chaude'],
  chl: ['Productive water', 'Eau productive'],
  depth: ['Depth match', 'Profondeur favorable'],
  season: ['In season', 'En saison'],
  moon: ['Moon phase', 'Phase de lune'],
  sshFront: ['Mesoscale front / eddy edge', 'Front ou bord de tourbillon'],
  mhwEdge: ['MHW edge (productive)', 'Bord de vague de chaleur (productif)'],
  mhwHostile: ['MHW hostile (fish flee)', 'Vague de chaleur hostile (les poissons fuient)'],
});

export const scoreWords = defineTexts({
  excellent: ['excellent', 'excellent'],
  good: ['good', 'bon'],
  fair: ['fair', 'moyen'],
  poor: ['poor', 'faible'],
  unlikely: ['unlikely', 'improbable'],
});

/**
 * In the order of the cycle. The bounds between the phases are set in `moonPhaseName`'s table, not
 * here.
 */
export const moon = defineTexts({
  new: ['New moon', 'Nouvelle lune'],
  waxingCrescent: ['Waxing crescent', 'Premier croissant'],
  firstQuarter: ['First quarter', 'Premier quartier'],
  waxingGibbous: ['Waxing gibbous', 'Gibbeuse croissante'],
  full: ['Full moon', 'Pleine lune'],
  waningGibbous: ['Waning gibbous', 'Gibbeuse décroissante'],
  lastQuarter: ['Last quarter', 'Dernier quartier'],
  waningCrescent: ['Waning crescent', 'Dernier croissant'],
});
