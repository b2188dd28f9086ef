import { defineTexts } from '../core/i18n/texts';

export const vesselTypes = defineTexts({
  cargo: ['Cargo', 'Cargo'],
  tanker: ['Tanker', 'Pétrolier'],
  passenger: ['Passenger', 'Passagers'],
  sailing: ['Sailing', 'Voilier'],
  fishing: ['Fishing', 'Pêche'],
  highSpeed: ['HSC', 'NGV'],
  pilot: ['Pilot/SAR', 'Pilote/SAR'],
  other: ['Other', 'Autre'],
  searchTransmitter: ['Distress: search transmitter (SART)', 'Détresse : transpondeur de recherche (SART)'],
  manOverboard: ['Distress: person in the water', 'Détresse : personne à la mer'],
  emergencyBeacon: ['Distress: emergency beacon (EPIRB)', 'Détresse : balise de détresse (EPIRB)'],
});

export const ais = defineTexts({
  layer: ['AIS', 'AIS'],
  layerTooltip: [
    'Ships around, from the boat’s own receiver (Signal K), the AIS stream service or a polled API',
    'Navires alentour : récepteur du bord (Signal K), service de flux AIS ou API interrogée',
  ],
  unknown: ['Unknown', 'Inconnu'],
  live: ['LIVE', 'EN DIRECT'],
  secondsAgo: ['{{count}}s ago', 'il y a {{count}} s'],
  minutesAgo: ['{{count}}m ago', 'il y a {{count}} min'],
  noSource: [
    'No source of ships: name the boat’s Signal K server in the settings, under Services, Boat',
    'Aucune source de navires : indiquez le serveur Signal K du bord dans les réglages, sous Services, Bateau',
  ],
  signalKLost: ['The boat’s Signal K server doesn’t answer', 'Le serveur Signal K du bord ne répond pas'],
  feedLost: ['No ships from outside: {{reason}}', 'Aucun navire de l’extérieur : {{reason}}'],
  nobodyHeard: [
    'No ship heard in the last minutes: a ship without AIS, or beyond its reach, isn’t shown',
    'Aucun navire entendu ces dernières minutes : un navire sans AIS ou hors de portée n’est pas affiché',
  ],
});

export const settings = defineTexts({
  section: ['AIS Vessel Traffic', 'Trafic AIS'],
  streamKey: ['AISstream API Key (real-time)', 'Clé API AISstream (temps réel)'],
  streamKeyPlaceholder: ['Your AISstream API key', 'Votre clé API AISstream'],
  streamKeyHelp: [
    'Free API key from AISstream — enables real-time AIS via WebSocket with vessel trails. It hears ships near the coast only',
    'Clé API gratuite depuis AISstream — active l’AIS temps réel via WebSocket avec trajectoires. N’entend que les navires proches des côtes',
  ],
  endpoint: ['AIS API Endpoint (polling fallback)', 'Endpoint API AIS (polling, fallback)'],
  endpointPlaceholder: ['https://example.org/vessels', 'https://example.org/vessels'],
  endpointHelp: [
    'JSON API returning vessel positions — used when no WebSocket key is set',
    'API JSON retournant les positions des navires — utilisé si pas de clé WebSocket',
  ],
});
