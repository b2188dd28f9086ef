/*
 * Holds the interface texts of the settings panel and of the menu for chart layers and their
 * presets. Each entry is a pair, English first and French second, and `defineTexts` turns a table
 * into the object from which other code takes a text by its key. The tables are independent of
 * each other, so `save` can stand in both. The keys of `config` matter beyond the wording: the
 * layout of the settings tabs refers to them, and the type of its fields is computed from them.
 */
import { defineTexts } from '../i18n/texts';

export const config = defineTexts({
  title: ['Settings', 'Réglages'],
  language: ['Language', 'Langue'],
  tabGeneral: ['General', 'Général'],
  tabServices: ['Services', 'Services'],
  tabCharts: ['Charts', 'Cartes'],
  tabOffline: ['Offline', 'Hors-ligne'],
  servicesSubAi: ['AI', 'IA'],
  servicesSubBoat: ['Boat', 'Bateau'],
  servicesSubApis: ['APIs', 'APIs'],
  servicesSubDiagnostics: ['Diagnostics', 'Diagnostic'],
  nightMode: ['Night Mode', 'Mode Nuit'],
  nightModeOn: ['Active', 'Actif'],
  nightModeOff: ['Off', 'Désactivé'],
  nightBrightness: ['Brightness', 'Intensité'],
  save: ['Save', 'Enregistrer'],
  saved: ['Saved!', 'Enregistré !'],
  unsaved: ['Changes take effect when you save.', 'Les changements prennent effet une fois enregistrés.'],
  reset: ['Reset to default', 'Réinitialiser'],
  defaults: ['Defaults', 'Par défaut'],
  notAnAddress: [
    'An address begins with http:// or https://',
    'Une adresse commence par http:// ou https://',
  ],
  allDataLocal: [
    'All data stored locally in your browser',
    'Toutes les données sont stockées localement dans votre navigateur',
  ],

  sectionEngine: ['Engine & Fuel', 'Moteur & Carburant'],
  fuelLph: ['Fuel consumption (L/h)', 'Consommation (L/h)'],
  fuelLphPlaceholder: ['e.g. 4.5', 'ex. 4,5'],
  keelDepth: ['Keel depth (m)', "Tirant d'eau (m)"],
  keelDepthPlaceholder: ['e.g. 1.8', 'ex. 1,8'],
  keelDepthHelp: [
    'Draft of your boat in meters — used for depth alarm on instruments',
    "Tirant d'eau du bateau en mètres — utilisé pour l'alarme de profondeur sur les instruments",
  ],

  sectionLlm: ['AI / LLM', 'IA / LLM'],
  llmEndpoint: ['API Endpoint', 'Point d’accès API'],
  llmEndpointPlaceholder: ['http://host:port/v1', 'http://host:port/v1'],
  llmEndpointHelp: [
    'OpenAI-compatible API endpoint for route analysis',
    'Endpoint API compatible OpenAI pour l’analyse de route',
  ],
  llmModel: ['Model', 'Modèle'],
  llmModelPlaceholder: ['e.g. qwen3.5-9b', 'ex. qwen3.5-9b'],
  llmModelHelp: ['Model name served by the API', 'Nom du modèle servi par l’API'],

  sectionSignalK: ['Signal K (Boat Instruments)', 'Signal K (Instruments du bord)'],
  signalKEndpoint: ['Signal K Server', 'Serveur Signal K'],
  signalKEndpointPlaceholder: ['http://10.10.10.1:3000', 'http://10.10.10.1:3000'],
  signalKEndpointHelp: [
    'Optional — connect to onboard Signal K server for live instrument data (GPS, wind, depth, batteries)',
    'Optionnel — connexion au serveur Signal K du bord pour les données instruments en temps réel (GPS, vent, sonde, batteries)',
  ],
  sectionPypilot: ['PyPilot (Open-Source Autopilot)', 'PyPilot (Pilote Automatique Open-Source)'],
  pypilotEndpoint: ['PyPilot Server', 'Serveur PyPilot'],
  pypilotEndpointPlaceholder: ['10.10.10.1:23322', '10.10.10.1:23322'],
  pypilotEndpointHelp: [
    'Optional — connect to pypilot for autopilot control, PID tuning, compass calibration and servo monitoring',
    'Optionnel — connexion à pypilot pour le contrôle du pilote automatique, réglage PID, calibration compas et monitoring servo',
  ],

  sectionShom: ['SHOM Marine Charts (France)', 'Cartes marines SHOM (France)'],
  shomApiKey: ['SHOM (data.shom.fr) API Key', 'Clé API SHOM (data.shom.fr)'],
  shomApiKeyPlaceholder: ['Your SHOM GeoServices API key', 'Votre clé API GeoServices SHOM'],
  shomApiKeyHelp: [
    'Official French hydrographic charts (WMS). Get key at data.shom.fr. Then choose the map style SHOM in the top bar.',
    'Cartes hydrographiques officielles françaises (WMS). Obtenir une clé sur data.shom.fr. Choisissez ensuite le style de carte SHOM dans la barre du haut.',
  ],

  sectionOwm: ['OpenWeatherMap (UV Index)', 'OpenWeatherMap (Indice UV)'],
  owmApiKey: ['API Key', 'Clé API'],
  owmApiKeyPlaceholder: ['Your OpenWeatherMap API key', 'Votre clé API OpenWeatherMap'],
  owmApiKeyHelp: [
    'Free tier: 1000 calls/day, with the subscription "One Call by Call". Get key at openweathermap.org',
    'Gratuit : 1000 appels/jour, avec l’abonnement « One Call by Call ». Obtenez une clé sur openweathermap.org',
  ],
  sectionWorldTides: ['WorldTides (Global Tides)', 'WorldTides (Marées mondiales)'],
  worldTidesApiKey: ['WorldTides API Key', 'Clé API WorldTides'],
  worldTidesApiKeyPlaceholder: ['Your WorldTides API key', 'Votre clé API WorldTides'],
  worldTidesApiKeyHelp: [
    'Global tide data. Free tier at worldtides.info',
    'Données de marée mondiales. Tier gratuit sur worldtides.info',
  ],
});

/**
 * Words in double braces are slots for values, and their names must be the same in both languages
 * and match what the caller passes. With a count of 3, `layersOn` is meant to read "3 on" or "3
 * actifs". `presetDeleteBody` has two slots, `name` and `count`, while `noneFound` has only
 * `name`. A translation may move a slot within the sentence but must not rename it. The quotation
 * marks around a name belong to the text, since they differ between English and French, so a
 * caller passes the bare name. The same goes for the space before a French question mark.
 */
export const nav = defineTexts({
  seaMarks: ['SeaMarks', 'Balises'],
  openSeaMapMarks: ['OpenSeaMap nautical marks', 'Marques nautiques OpenSeaMap'],
  seaMarksZoomHint: [
    'Zoom in (level 9+) to see nautical marks',
    'Zoomez (niveau 9+) pour voir les marques nautiques',
  ],
  chartBounds: ['Chart Bounds', 'Zones cartes'],
  chartBoundsTooltip: [
    'Show coverage rectangles for imported offline charts',
    'Afficher les zones couvertes par les cartes hors-ligne importées',
  ],
  overlays: ['Overlays', 'Calques'],
  layersOn: ['{{count}} on', '{{count}} actifs'],
  on: ['on', 'actif'],
  off: ['off', 'inactif'],
  find: ['Find a layer', 'Chercher un calque'],
  noneFound: ['No layer is called "{{name}}".', 'Aucun calque ne s’appelle « {{name}} ».'],
  save: ['Save', 'Enregistrer'],
  presetSaveTooltip: [
    'Save current overlay combo as a named preset',
    'Enregistrer les calques actifs sous un nom',
  ],
  presetSaveTitle: ['Save preset', 'Enregistrer un préréglage'],
  presetPrompt: ['Preset name (e.g. Transat, Coastal)', 'Nom du préréglage (ex. Transat, Côtier)'],
  presets: ['Presets', 'Préréglages'],
  presetActive: ['active', 'actifs'],
  presetDelete: ['Delete this preset', 'Supprimer ce préréglage'],
  presetDeleteConfirm: ['Delete this preset?', 'Supprimer ce préréglage ?'],
  presetDeleteBody: [
    '"{{name}}" switches {{count}} layers on. Your layers on the chart stay as they are.',
    '« {{name}} » active {{count}} calques. Les calques affichés sur la carte restent tels quels.',
  ],
  presetDeleteAction: ['Delete preset', 'Supprimer'],
  presetKeep: ['Keep it', 'Le garder'],
  presetEmpty: [
    'No preset yet — click + to save the current combo',
    'Aucun préréglage — cliquez sur + pour enregistrer les calques actifs',
  ],
});
