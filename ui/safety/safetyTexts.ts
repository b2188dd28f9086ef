/*
 * Holds the help texts of the watch, grounding and distress panels, in English and then French;
 * the watch timer's panel passes its text to PanelHelp.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * Both languages break the line at the same place, after what the feature is for or does. The two
 * minutes in groundingHelp are plain words, not a placeholder, so a change of that time has to be
 * made by hand in both languages.
 */
export const safetyHelp = defineTexts({
  watchHelp: [
    'For keeping watch alone.\nArm the timer, and tap before each interval runs out. If you miss a tap, it beeps softly, then loudly, and finally raises the man-overboard alarm.',
    'Pour veiller seul.\nArmez le minuteur et pointez avant la fin de chaque intervalle. Sans pointage, il sonne doucement, puis fort, et déclenche enfin l’alarme d’homme à la mer.',
  ],
  groundingHelp: [
    'A boat that was moving and then stands still for two minutes may be aground.\nThe tide shows when it will float again.',
    'Un bateau qui avançait puis reste immobile deux minutes est peut-être échoué.\nLa marée indique quand il flottera.',
  ],
  distressHelp: [
    'Passes a distress call to a VHF radio that is connected by cable. Most radios take only the position by cable: press the radio’s own DISTRESS button first.\nConnect and test it in harbour: enter your MMSI, choose its serial port, and keep the browser’s permission for it.',
    'Transmet un appel de détresse à une VHF reliée par câble. La plupart des VHF ne prennent par câble que la position : appuyez d’abord sur le bouton DISTRESS de la VHF.\nReliez-la et essayez-la au port : saisissez votre MMSI, choisissez son port série et gardez l’autorisation du navigateur.',
  ],
});
