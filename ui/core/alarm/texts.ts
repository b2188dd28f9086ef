import { defineTexts } from '../i18n/texts';

export const alarm = defineTexts({
  silence: ['Silence alarm', 'Couper l’alarme'],
  pressForSound: ['Press for sound', 'Appuyez pour le son'],
  mayFallAsleep: [
    'This computer may go to sleep while Brivanta is minimised, and the watch then stops. Turn sleep off in the system settings.',
    'Cet ordinateur peut se mettre en veille quand sa fenêtre est réduite, et la surveillance s’arrête. Désactivez la mise en veille dans les réglages du système.',
  ],
  sleepsOnBattery: [
    'On battery, Windows may put this computer to sleep soon after its screen turns off, and the watch then stops. Plug it in, or set screen and sleep to “Never” in the Windows power settings.',
    'Sur batterie, Windows peut mettre cet ordinateur en veille peu après l’extinction de l’écran, et la surveillance s’arrête. Branchez-le, ou choisissez « Jamais » pour l’écran et la veille dans les réglages d’alimentation de Windows.',
  ],
  demonstration: ['DEMONSTRATION', 'DÉMONSTRATION'],
});
