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
  reportedAgo: ['Reported {{age}} ago', 'Indiqué il y a {{age}}'],
  silent: ['The autopilot has been silent for {{age}}', 'Le pilote se tait depuis {{age}}'],
  needsLogin: [
    'the Signal K server requires a login for commands',
    'le serveur Signal K exige une connexion pour les commandes',
  ],
  needsAuto: ['choose "Auto" first', 'choisissez d’abord « Auto »'],
  needsWind: ['choose "Wind Vane" first', 'choisissez d’abord « Vent »'],
  noVariation: [
    'without a position the magnetic variation is unknown',
    'sans position, la déclinaison est inconnue',
  ],
  notOffered: ['this autopilot doesn’t take it by Signal K', 'ce pilote ne l’accepte pas par Signal K'],
  simulated: ['Simulated: doesn’t steer your boat', 'Simulé : ne barre pas votre bateau'],
  reportsNothing: ['The autopilot reports no mode', 'Le pilote n’indique aucun mode'],
});
