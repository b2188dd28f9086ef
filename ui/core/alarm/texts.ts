/*
 * Holds the words shown with the alarm, each as a pair with English first and French second. Two
 * short prompts ask for a press so that sound can play, and longer warnings explain what would put
 * the computer or its screen to sleep and so stop the watch.
 */
import { defineTexts } from '../i18n/texts';

/**
 * Only the position in a pair tells the languages apart, so a swapped pair would show each reader
 * the other language.
 */
export const alarm = defineTexts({
  silence: ['Silence alarm', 'Couper l’alarme'],
  pressForSound: ['Press for sound', 'Appuyez pour le son'],
  pressHere: ['Press here, so that the alarm can sound', 'Appuyez ici pour que l’alarme puisse sonner'],
  mayFallAsleep: [
    'This computer may go to sleep while Brivanta is minimised, and the watch then stops. Turn sleep off in the system settings.',
    'Cet ordinateur peut s’endormir quand la fenêtre de Brivanta est réduite, et la veille s’arrête. Désactivez « Mise en veille » dans les réglages du système.',
  ],
  screenTurnsOff: [
    'This page can’t keep the screen on here. When it turns off, the watch stops: set the screen lock to “Never”.',
    'Cette page ne peut pas garder l’écran allumé ici. S’il s’éteint, la veille s’arrête : réglez le verrouillage de l’écran sur « Jamais ».',
  ],
  sleepsOnBattery: [
    'On battery, Windows may put this computer to sleep soon after its screen turns off, and the watch then stops. Plug it in, or set screen and sleep to “Never” in the Windows power settings.',
    'Sur batterie, Windows peut endormir cet ordinateur peu après l’extinction de l’écran, et la veille s’arrête. Branchez-le, ou choisissez « Jamais » pour l’écran et la « Mise en veille » dans les réglages d’alimentation de Windows.',
  ],
  demonstration: ['DEMONSTRATION', 'DÉMO'],
});
