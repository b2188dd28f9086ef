/*
 * Holds the texts and the questions of the set-up, with each text as an English and French pair.
 * The wizard walks through `ONBOARDING_QUESTIONS` by index and writes the key of the chosen option
 * into the profile field named by the question's `id`. `DEFAULT_PROFILE` supplies the fields that
 * aren't answered yet.
 */
import { Compass, Globe, type LucideIcon, Ruler, Sailboat } from 'lucide-react';
import { defineTexts, type Text } from '../../core/i18n/texts';
import type { OnboardingProfile } from './profile';

/** Texts of the set-up at the first start. Its questions are below. */
export const onboarding = defineTexts({
  subtitle: ['Let’s set up your navigation station', 'Configurons votre poste de navigation'],
  back: ['Back', 'Retour'],
  skip: ['Skip setup', 'Passer la configuration'],
  progress: ['Question {{step}} of {{total}}', 'Question {{step}} sur {{total}}'],
  welcome: ['Welcome aboard!', 'Bienvenue à bord !'],
  start: ['Open the chart', 'Ouvrir la carte'],
  configuring: ['Configuring your workspace…', 'Configuration en cours…'],
});

interface Question<Id extends keyof OnboardingProfile> {
  id: Id;
  icon: LucideIcon;
  title: Text;
  /**
   * Needs a label for each value that the profile allows, so a value added there doesn't compile
   * until it has one here.
   */
  options: Record<OnboardingProfile[Id], Text>;
}

/**
 * A union with one member per profile field, which ties each `id` to its own options.
 * `Question<keyof OnboardingProfile>` would instead demand the values of all fields in each
 * question.
 */
type AnyQuestion = { [Id in keyof OnboardingProfile]: Question<Id> }[keyof OnboardingProfile];

/**
 * The order here is the order of asking, and the order of the options is that of the buttons. The
 * type doesn't demand a question for each field; a field without one would keep its default.
 */
export const ONBOARDING_QUESTIONS: readonly AnyQuestion[] = [
  {
    id: 'boatType',
    icon: Sailboat,
    title: ['What type of boat?', 'Quel type de bateau\u00a0?'],
    options: {
      'sail-mono': ['Sailing monohull', 'Monocoque voile'],
      'sail-cat': ['Sailing catamaran', 'Catamaran voile'],
      motor: ['Motorboat / trawler', 'Bateau à moteur / chalutier'],
      other: ['Other', 'Autre'],
    },
  },
  {
    id: 'boatLength',
    icon: Ruler,
    title: ['What size?', 'Quelle taille\u00a0?'],
    options: {
      small: ['< 30 ft (9m)', '< 30 pi (9 m)'],
      medium: ['30–45 ft (9–14m)', '30–45 pi (9–14 m)'],
      large: ['45–60 ft (14–18m)', '45–60 pi (14–18 m)'],
      xlarge: ['> 60 ft (18m+)', '> 60 pi (18 m+)'],
    },
  },
  {
    id: 'cruisingZone',
    icon: Globe,
    title: ['Primary cruising zone?', 'Zone de navigation principale\u00a0?'],
    options: {
      atlantic: ['Atlantic (Europe/Caribbean)', 'Atlantique (Europe/Caraïbes)'],
      mediterranean: ['Mediterranean', 'Méditerranée'],
      pacific: ['Pacific', 'Pacifique'],
      indian: ['Indian Ocean', 'Océan Indien'],
      worldwide: ['Worldwide / circumnavigation', 'Mondial / circumnavigation'],
    },
  },
  {
    id: 'experience',
    icon: Compass,
    title: ['Your offshore experience?', 'Votre expérience hauturière\u00a0?'],
    options: {
      beginner: ['Planning first ocean crossing', 'Préparation première traversée'],
      intermediate: ['Some offshore experience', 'Expérience hauturière modérée'],
      advanced: ['Experienced ocean sailor', 'Navigateur hauturier confirmé'],
    },
  },
];

/** The profile before any question is answered. */
export const DEFAULT_PROFILE: OnboardingProfile = {
  boatType: 'sail-mono',
  boatLength: 'medium',
  cruisingZone: 'atlantic',
  experience: 'intermediate',
};
