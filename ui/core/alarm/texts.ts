import { defineTexts } from '../i18n/texts';

export const alarm = defineTexts({
  silence: ['Silence alarm', "Couper l'alarme"],
  pressForSound: ['Press for sound', 'Appuyez pour le son'],
  mayFallAsleep: [
    'This computer may fall asleep while its window is minimised, and the watch with it. Switch its sleep off in the system’s settings.',
    'Cet ordinateur peut se mettre en veille quand sa fenêtre est réduite, et la surveillance s’arrête. Désactivez la mise en veille dans les réglages du système.',
  ],
  sleepsOnBattery: [
    'On batteries Windows may put this computer to sleep soon after its screen goes dark, and the watch ends. Connect it to power, or let screen and sleep be “Never” in Windows’ power settings.',
    'Sur batterie, Windows peut mettre cet ordinateur en veille peu après l’extinction de l’écran, et la surveillance s’arrête. Branchez-le, ou choisissez « Jamais » pour l’écran et la veille dans les réglages d’alimentation de Windows.',
  ],
  demonstration: ['DEMONSTRATION', 'DÉMONSTRATION'],
});
