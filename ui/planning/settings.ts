import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

const openWeatherMap: Text = ['OpenWeatherMap (UV Index)', 'OpenWeatherMap (Indice UV)'];
const worldTides: Text = ['WorldTides (Global Tides)', 'WorldTides (Marées mondiales)'];

/** Settings fields: keys of the services for UV index and tides at waypoints, and the address of the bridge to a plotter. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-owm-api-key',
    tab: 'apis',
    section: openWeatherMap,
    order: 3,
    label: ['API Key', 'Clé API'],
    placeholder: ['Your OpenWeatherMap API key', 'Votre clé API OpenWeatherMap'],
    help: [
      'Free tier: 1000 calls/day, with the subscription "One Call by Call". Get key at openweathermap.org',
      'Gratuit : 1 000 appels/jour, avec l’abonnement « One Call by Call ». Obtenez une clé sur openweathermap.org',
    ],
  },
  {
    key: 'brivanta-worldtides-api-key',
    tab: 'apis',
    section: worldTides,
    order: 5,
    label: ['WorldTides API Key', 'Clé API WorldTides'],
    placeholder: ['Your WorldTides API key', 'Votre clé API WorldTides'],
    help: [
      'Global tide data. Free tier at worldtides.info',
      'Données de marée mondiales. Tier gratuit sur worldtides.info',
    ],
  },
  {
    key: 'brivanta-nmea-bridge-url',
    tab: 'boat',
    section: ['NMEA / Raymarine Axiom', 'NMEA / Raymarine Axiom'],
    order: 4,
    type: 'url',
    label: ['NMEA Bridge URL', 'URL passerelle NMEA'],
    placeholder: ['http://127.0.0.1:3001', 'http://127.0.0.1:3001'],
    help: [
      'Local bridge server for sending routes to Axiom (empty: the one in the desktop program)',
      'Serveur passerelle local pour envoyer les routes à l’Axiom (vide : celui du programme de bureau)',
    ],
  },
];
