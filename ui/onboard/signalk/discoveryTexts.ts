import { defineTexts } from '../../core/i18n/texts';

/** Texts of the list of servers in the settings, below the address of the Signal K server. */
export const config = defineTexts({
  discoveryTitle: ['Discovered Servers', 'Serveurs découverts'],
  discoveryRefresh: ['Refresh', 'Actualiser'],
  discoveryScanning: ['Scanning local network...', 'Recherche sur le réseau local...'],
  discoveryNone: ['No Signal K servers found', 'Aucun serveur Signal K trouvé'],
  discoveryNoneHint: ['Enter server address manually above', 'Saisissez l’adresse du serveur ci-dessus'],
  discoverySetupTitle: ['Not installed yet? A few options:', 'Pas encore installé ? Quelques pistes :'],
  discoverySetupNpm: [
    'Signal K server for Linux or macOS, with npm',
    'Serveur Signal K pour Linux ou macOS, avec npm',
  ],
  discoverySetupOpenplotter: [
    'OpenPlotter (ready-to-use Raspberry Pi image with Signal K included)',
    'OpenPlotter (image Raspberry Pi prête à l’emploi, Signal K inclus)',
  ],
  discoverySetupDemo: ['Try with the online demo server', 'Essayer avec le serveur démo en ligne'],
  discoveryConnect: ['Connect', 'Connecter'],
});
