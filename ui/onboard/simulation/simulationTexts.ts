import { defineTexts } from '../../core/i18n/texts';

export const simulations = defineTexts({
  hint: [
    'Test features with simulated data — no instruments required. Time runs ten times as fast.',
    'Testez les fonctions avec des données simulées — aucun instrument requis. Le temps passe dix fois plus vite.',
  ],
  atStart: ['At the start:', 'Au départ :'],
  engineBattery: ['Engine', 'Moteur'],
  start: ['Start simulation', 'Démarrer la simulation'],
  stop: ['Stop simulation', 'Arrêter la simulation'],
  stopAll: ['Stop', 'Arrêter'],
  navigation: ['Navigation', 'Navigation'],
  navigationDesc: [
    'Simulates a sailing vessel underway in the Mediterranean with heading, COG, SOG and dead reckoning vectors.',
    'Simule un voilier en route en Méditerranée, avec cap, COG, SOG et vecteurs d’estime.',
  ],
  leeShore: ['Lee Shore Detection', 'Côte sous le vent'],
  leeShoreDesc: [
    'Simulates a boat close off the Cassis calanques with 25 kts S wind pushing toward shore. The chart warns of the lee shore.',
    'Simule un bateau près des calanques de Cassis, poussé vers la côte par 25 kts de sud. La carte prévient de la côte sous le vent.',
  ],
  anchor: ['Anchorage & Alarm', 'Mouillage et alarme'],
  anchorDesc: [
    'Simulates a boat at anchor in Villefranche-sur-Mer bay with light wind. Set anchor alarm to test swing circle and drag alerts.',
    'Simule un bateau au mouillage en rade de Villefranche-sur-Mer par vent faible. Activez l’alarme de mouillage pour essayer le cercle d’évitage et les alertes.',
  ],
  shelter: ['Shelter Route', 'Route d’abri'],
  shelterDesc: [
    'Simulates heavy weather (35 kts NW) off Sète. Triggers shelter route analysis to find nearest safe harbour.',
    'Simule du gros temps (35 kts de secteur NO) au large de Sète. Lance la recherche d’abris pour trouver le port sûr le plus proche.',
  ],
  cpaTcpa: ['CPA / TCPA Collision', 'CPA / TCPA — abordage'],
  cpaTcpaDesc: [
    'Simulates own ship with AIS targets on potential collision courses. Tests CPA/TCPA calculation and audio alerts.',
    'Simule notre navire avec des cibles AIS en route de collision possible. Pour essayer le calcul CPA/TCPA et les alertes sonores.',
  ],
  deadReckoning: ['Dead Reckoning', 'Navigation à l’estime'],
  deadReckoningDesc: [
    'Simulates passage through Gibraltar Strait with current and leeway. Shows DR position vs GPS with drift vectors.',
    'Simule le passage du détroit de Gibraltar avec courant et dérive. Montre la position estimée et le GPS, avec vecteurs de dérive.',
  ],
  heel: ['Heel Estimation', 'Gîte estimée'],
  heelDesc: [
    'Simulates upwind sailing in 22 kts off Brest. The instruments show how far such a wind heels a cruiser of 38 feet under full sail; the tab Perf of your routes estimates it leg by leg.',
    'Simule une remontée au vent par 22 kts au large de Brest. Les instruments montrent la gîte d’un croiseur de 38 pieds toutes voiles dehors ; l’onglet Perf de vos routes l’estime étape par étape.',
  ],
  laylines: ['Laylines', 'Laylines'],
  laylinesDesc: [
    'Simulates upwind sailing in the Rade de Marseille toward three marks. Watch the red port-tack and green starboard-tack lines from each mark, the light cone of ±8° of wind uncertainty, and the label with distance and time to the layline the boat will reach: the moment to tack. Hover a line for its true wind angle and velocity made good.',
    'Simule une remontée au vent en rade de Marseille vers trois marques. Observez les lignes rouges (bâbord amures) et vertes (tribord amures) de chaque marque, le cône clair de ±8° d’incertitude du vent, et l’étiquette avec distance et temps jusqu’à la layline que le bateau atteindra : le moment de virer. Survolez une ligne pour son angle au vent réel et son gain au but.',
  ],
  tack: ['Tack', 'Virer'],
  tackTooltip: [
    'Tack manually — boat flips to the opposite tack immediately, then resumes auto-tacking.',
    'Virer à la main — le bateau change d’amures aussitôt, puis reprend ses virements automatiques.',
  ],
  xtdCorridor: ['XTD Corridor', 'Corridor XTD'],
  xtdCorridorDesc: [
    'Simulates a boat beside its route. Shows how far it may stray from each leg: little near the ends, more offshore.',
    'Simule un bateau près de sa route. Montre l’écart permis sur chaque étape : faible près des extrémités, plus grand au large.',
  ],
  mob: ['Man Overboard (MOB)', 'Homme à la mer (MOB)'],
  mobDesc: [
    'Simulates a vessel underway. Press the MOB button to test man overboard tracking, drift computation and return bearing.',
    'Simule un navire en route. Appuyez sur MOB pour essayer le suivi, le calcul de dérive et le relèvement de retour.',
  ],
  shipDetection: ['Ship Detection', 'Détection de navires'],
  shipDetectionDesc: [
    'Simulates own ship position for camera-based vessel detection. The camera itself is started in the detection tab, which also has a drawn picture to try.',
    'Simule la position du bateau pour la détection de navires par caméra. La caméra se démarre dans l’onglet Détection, qui propose aussi une image dessinée pour essayer.',
  ],
  blockedByWatch: [
    'Not now: {{what}} is on for the real boat.',
    'Pas maintenant : {{what}} est actif pour le vrai bateau.',
  ],
});
