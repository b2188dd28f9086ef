/*
 * Texts of the chart's ocean layers and of one settings section, each as a pair: English first,
 * then French. Components pass an entry to the `t` of `useText`, or hand the entry itself on, as
 * `TideHeightPanel` does with the title of its legend. Words in double braces, such as {{time}},
 * are filled in at the lookup and must be spelled alike in both languages. Numbers such as "5,500
 * harbours" or "Zoom ≥ 10" are plain words, so they don't follow a limit that changes elsewhere.
 * `tidalCurrentsTooltip` quotes the label of `tideHeight`, so a new label has to go into both.
 */
import { defineTexts } from '../core/i18n/texts';

/** Switches of the chart layers. */
export const layers = defineTexts({
  tideHeight: ['Tide Heights', 'Hauteurs de marée'],
  tideHeightTooltip: [
    'Height of tide near 5,500 harbours of the world, also without a network',
    'Hauteur de la marée près de 5 500 ports du monde, même sans réseau',
  ],
  currentForecast: ['Current Forecast', 'Courants prévus'],
  currentForecastTooltip: [
    'Ocean currents — speed and direction, from your file or the forecast (Open-Meteo marine, tides included)',
    'Courants océaniques — vitesse et direction, de votre fichier ou de la prévision (Open-Meteo marine, marée comprise)',
  ],
  seaLevel: ['Sea Level', 'Niveau de la mer'],
  seaLevelTooltip: [
    'Height of the sea above or below its mean level, from your file or the forecast',
    'Hauteur de la mer par rapport à son niveau moyen, de votre fichier ou de la prévision',
  ],
  tidalCurrents: ['Tides', 'Marées'],
  tidalCurrentsTooltip: [
    'Tidal streams of the nearest stations (NOAA) and of French channels. How high the water stands: “Tide Heights”',
    'Courants de marée des stations les plus proches (NOAA) et des passes françaises. La hauteur d’eau : « Hauteurs de marée »',
  ],
  tidalSourceHint: [
    'Within 30 NM of the middle of the chart: NOAA (US), UKHO (UK, with a key in the settings); French channels without a network',
    'À moins de 30 NM du centre de la carte : NOAA (États-Unis), UKHO (Royaume-Uni, avec une clé dans les réglages) ; passes françaises même sans réseau',
  ],
  shomCurrents: ['SHOM Currents', 'Courants SHOM'],
  shomCurrentsTooltip: [
    'French surface currents (SHOM ncWMS — Atlantic & Channel)',
    'Courants de surface français (SHOM ncWMS — Atlantique et Manche)',
  ],
  cmemsCurrents: ['Ocean Currents', 'Courants océaniques'],
  cmemsCurrentsTooltip: [
    'Global ocean surface currents (Copernicus CMEMS)',
    'Courants de surface des océans du monde (Copernicus CMEMS)',
  ],
  c2d: ['Tidal C2D', 'Courants C2D'],
  c2dTooltip: [
    'Tidal streams by the hour from high water — French channels and 1,500 places of the US coasts',
    'Courants de marée heure par heure autour de la pleine mer — passes françaises et 1 500 points des côtes américaines',
  ],
  c2dZoomHint: ['Zoom ≥ 10', 'Zoom ≥ 10'],
  hourShown: ['Tides and currents: {{time}}', 'Marées et courants : {{time}}'],
  tideHeightHint: ['Press the chart for the tide curve', 'Touchez la carte pour la courbe de marée'],
});

/** Switches of the layers with satellite images. */
export const fromSpaceLayers = defineTexts({
  ssh: ['SSH Altimetry', 'Altimétrie SSH'],
  sshTooltip: [
    'Sea Surface Height anomaly (Copernicus NRT) — eddies, upwellings & geostrophic currents',
    'Anomalie de hauteur de mer (Copernicus NRT) — tourbillons, remontées d’eau et courants géostrophiques',
  ],
  chlorophyll: ['Chlorophyll', 'Chlorophylle'],
  chlorophyllTooltip: [
    'Chlorophyll-a concentration (Copernicus NRT 4 km) — phytoplankton, productive waters & fish aggregation zones',
    'Concentration en chlorophylle-a (Copernicus NRT 4 km) — phytoplancton, eaux productives et zones de poisson',
  ],
  hint: ['Press the water for the value', 'Touchez l’eau pour la valeur'],
});

/**
 * `layer` is the label, `layerTooltip` explains it, and `layerHint` tells why a layer that is
 * switched on may show nothing. Place names differ between the languages (Algeciras and Algésiras,
 * Europa Pt and pointe d'Europe), so a change to the list of races needs an edit in both.
 */
export const gibraltar = defineTexts({
  layer: ['Strait of Gibraltar', 'Détroit de Gibraltar'],
  layerTooltip: [
    'Currents, tide races (Camarinal, Tarifa SE, Algeciras, Europa Pt) and the best times to pass, by the tide at Tarifa',
    'Courants, raz (Camarinal, Tarifa SE, Algésiras, pointe d’Europe) et meilleures heures de passage selon la marée à Tarifa',
  ],
  layerHint: [
    'Shown only while the chart covers the strait',
    'Visible seulement quand la carte couvre le détroit',
  ],
});

/**
 * The placeholder is the name of the HTTP header that carries a subscription key in Azure API
 * Management, so it reads the same in both languages and must not be translated. `tidalSourceHint`
 * above points to this entry when it speaks of a key in the settings.
 */
export const settings = defineTexts({
  tidal: ['Tidal streams (UK)', 'Courants de marée (Royaume-Uni)'],
  ukhoApiKey: ['UKHO Admiralty API Key', 'Clé API UKHO Admiralty'],
  ukhoApiKeyPlaceholder: ['Ocp-Apim-Subscription-Key', 'Ocp-Apim-Subscription-Key'],
  ukhoApiKeyHelp: [
    'Admiralty API key for UK tidal streams (admiraltyapi.portal.azure-api.net)',
    'Clé API Admiralty pour les courants de marée UK (admiraltyapi.portal.azure-api.net)',
  ],
});
