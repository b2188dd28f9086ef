import { defineTexts } from '../i18n/texts';

export const alarm = defineTexts({
  silence: ['Silence alarm', 'Couper l’alarme'],
  pressForSound: ['Press for sound', 'Appuyez pour le son'],
  mayFallAsleep: [
    'This computer may go to sleep while Brivanta is minimised, and the watch then stops. Turn sleep off in the system settings.',
    'Cet ordinateur peut s’endormir quand la fenêtre de Brivanta est réduite, et la veille s’arrête. Désactivez « Mise en veille » dans les réglages du système.',
  ],
  sleepsOnBattery: [
    'On battery, Windows may put this computer to sleep soon after its screen turns off, and the watch then stops. Plug it in, or set screen and sleep to “Never” in the Windows power settings.',
    'Sur batterie, Windows peut endormir cet ordinateur peu après l’extinction de l’écran, et la veille s’arrête. Branchez-le, ou choisissez « Jamais » pour l’écran et la « Mise en veille » dans les réglages d’alimentation de Windows.',
  ],
  demonstration: ['DEMONSTRATION', 'DÉMO'],
});
