import { defineTexts } from '../../core/i18n/texts';

export const watchPanel = defineTexts({
  phaseIdle: ['Off', 'Arrêté'],
  phaseArmed: ['Armed', 'Armé'],
  phasePrealarm: ['Check in', 'Pointez'],
  phaseAlarm: ['Missed', 'Manqué'],
  phaseTriggered: ['MOB raised', 'MOB déclenché'],
  intervalMinutes: ['Check in every (min)', 'Pointer toutes les (min)'],
  arm: ['Arm', 'Armer'],
  autoMobOnTimeout: [
    'Raise the man-overboard alarm when nobody answers',
    'Sans réponse, déclencher l’alarme d’homme à la mer',
  ],
  nextCheckIn: ['Next check-in in', 'Prochain pointage dans'],
  overdue: ['Overdue', 'En retard de'],
  autoMobFired: [
    'Nobody answered: the man-overboard alarm was raised. Disarm and arm to start again.',
    'Sans réponse : l’alarme d’homme à la mer a été déclenchée. Désarmez puis réarmez pour recommencer.',
  ],
  description: [
    'A missed check-in beeps for {{preAlarm}} s, sounds the alarm for {{alarm}} s, and then raises the man-overboard alarm.',
    'Sans pointage : un bip pendant {{preAlarm}} s, l’alarme pendant {{alarm}} s, puis l’alarme d’homme à la mer.',
  ],
  descriptionWithoutMob: [
    'A missed check-in beeps for {{preAlarm}} s, and then sounds the alarm until somebody answers.',
    'Sans pointage : un bip pendant {{preAlarm}} s, puis l’alarme jusqu’à ce que quelqu’un réponde.',
  ],
});
