/*
 * Holds the wording of the services views as pairs, English first and French second. Components
 * pass an entry of `config` to `t`, together with values for the names in double braces, such as
 * `pid`; a renamed placeholder has to be renamed at its callers too.
 */
import { defineTexts } from '../i18n/texts';

/**
 * Two texts repeat facts from the code and have to change with it: the subtitle's five seconds are
 * `REFRESH_MS` in `useServices`, and the tooltip's SIGTERM is the signal that `ServicesPanel`
 * passes to `killPid`. The conflicts title has two forms for its `count`: 1 gives "1 internal port
 * conflict detected", 2 gives "2 internal port conflicts detected".
 */
export const config = defineTexts({
  servicesTitle: ['Background services', 'Services en arrière-plan'],
  servicesSubtitle: [
    'Auto-refresh every 5s. Click a process to kill any rogue holder blocking a port.',
    'Actualisé toutes les 5 s. Cliquez sur « Tuer » pour terminer un processus qui bloque un port.',
  ],
  servicesDesktopOnly: [
    'Available in the desktop build only.',
    'Disponible uniquement dans la version desktop.',
  ],
  servicesRefresh: ['Refresh', 'Rafraîchir'],
  servicesPorts: ['Ports', 'Ports'],
  servicesActualPort: ['Active', 'Actif'],
  servicesStart: ['Start', 'Démarrer'],
  servicesStop: ['Stop', 'Arrêter'],
  servicesRestart: ['Restart', 'Redémarrer'],
  servicesKillBtn: ['Kill', 'Tuer'],
  servicesKillTooltip: [
    'Send SIGTERM to the process holding this port',
    'Envoyer SIGTERM au processus qui occupe ce port',
  ],
  servicesKillConfirm: ['Kill process PID {{pid}}?', 'Tuer le processus PID {{pid}} ?'],
  servicesBlockedTitle: ['Port blocked by another process', 'Port bloqué par un autre processus'],
  servicesConflictsTitle: {
    one: ['{{count}} internal port conflict detected', '{{count}} conflit de port détecté'],
    other: ['{{count}} internal port conflicts detected', '{{count}} conflits de port détectés'],
  },
  servicesConflictRow: ['Port {{port}}: {{services}}', 'Port {{port}} : {{services}}'],
  servicesConflictHint: [
    'Two Brivanta services claim the same port — only the first to bind succeeds. Restart one of them after stopping the other.',
    'Deux services Brivanta revendiquent le même port — seul le premier à se lier réussit. Redémarrez l’un après avoir arrêté l’autre.',
  ],
  servicesOtherHolders: ['Other listeners (not Brivanta)', 'Autres processus écoutants (hors Brivanta)'],
  servicesStatusRunning: ['Running', 'En marche'],
  servicesStatusStarting: ['Starting', 'Démarrage'],
  servicesStatusStopped: ['Stopped', 'Arrêté'],
  servicesStatusError: ['Error', 'Erreur'],
  servicesStatusUnknown: ['Unknown', 'Inconnu'],
  servicesWaiting: ['Loading the services...', 'Chargement des services...'],
  servicesActionFailed: ['{{service}}: the action failed', '{{service}} : l’action a échoué'],
  servicesKillFailed: ['The process was not ended', 'Le processus n’a pas été arrêté'],
});
