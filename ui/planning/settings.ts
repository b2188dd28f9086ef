import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

const openWeatherMap: Text = ['OpenWeatherMap (UV Index)', 'OpenWeatherMap (Indice UV)'];
const worldTides: Text = ['WorldTides (Global Tides)', 'WorldTides (Marées mondiales)'];

/** The keys of the services that tell of a waypoint. */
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
      'Gratuit : 1000 appels/jour, avec l’abonnement « One Call by Call ». Obtenez une clé sur openweathermap.org',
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
];
