import { defineTexts } from '../../core/i18n/texts';

export const autopilot = defineTexts({
  title: ['Autopilot', 'Pilote auto'],
  notConnected: ['Signal K not connected', 'Signal K non connecté'],
  /** Stands before the autopilot's mode, such as "STANDBY". */
  route: ['Route', 'Route'],
  standby: ['Standby', 'Standby'],
  auto: ['Auto', 'Auto'],
  wind: ['Wind Vane', 'Vent'],
  heading: ['HDG', 'CAP'],
  windAngle: ['AWA', 'AWA'],
  set: ['Set', 'Régler'],
  confirmEngage: ['Engage autopilot in {{mode}} mode?', 'Enclencher le pilote en mode {{mode}} ?'],
  confirmDisengage: ['Disengage autopilot?', 'Débrayer le pilote ?'],
  confirm: ['Confirm', 'Confirmer'],
  cancel: ['Cancel', 'Annuler'],
  sendRoute: ['Send Route to MFD', 'Envoyer la route au traceur'],
  waypoints: ['wpts', 'wpts'],
  sendRouteConfirm: ['Send {{count}} waypoints to MFD?', 'Envoyer {{count}} waypoints au traceur ?'],
  carriedOut: ['Carried out', 'Exécuté'],
  underWay: ['In progress', 'En cours'],
  notCarriedOut: ['Not carried out', 'Non exécuté'],
  notConfirmed: ['Not confirmed', 'Non confirmé'],
  mayHaveGoneOut: [
    'Not confirmed: check what the autopilot does',
    'Non confirmé : vérifiez ce que fait le pilote',
  ],
  routeNotConfirmed: [
    'Not confirmed: check which route the instruments follow',
    'Non confirmé : vérifiez quelle route suivent les instruments',
  ],
  reportedAgo: ['Reported {{age}} ago', 'Indiqué il y a {{age}}'],
  silent: ['The autopilot has been silent for {{age}}', 'Le pilote se tait depuis {{age}}'],
  needsLogin: [
    'the server’s security forbids it. Use the boat’s own controls',
    'la sécurité du serveur l’interdit. Utilisez les commandes du bord',
  ],
  needsAuto: ['choose "Auto" first', 'choisissez d’abord « Auto »'],
  needsWind: ['choose "Wind Vane" first', 'choisissez d’abord « Vent »'],
  noVariation: [
    'without a position the magnetic variation is unknown',
    'sans position, la déclinaison est inconnue',
  ],
  notOffered: ['this autopilot doesn’t take it by Signal K', 'ce pilote ne l’accepte pas par Signal K'],
  noRoutes: ['the Signal K server takes no routes', 'le serveur Signal K n’accepte pas de routes'],
  simulated: ['Simulated: doesn’t steer your boat', 'Simulé : ne barre pas votre bateau'],
  reportsNothing: ['The autopilot reports no mode', 'Le pilote n’indique aucun mode'],
});
