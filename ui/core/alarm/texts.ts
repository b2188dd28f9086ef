import { defineTexts } from '../i18n/texts';

export const alarm = defineTexts({
  silence: ['Silence alarm', "Couper l'alarme"],
  pressForSound: ['Press for sound', 'Appuyez pour le son'],
  demonstration: ['DEMONSTRATION', 'DÉMONSTRATION'],
});
