import { formatBearing3 } from '../../core/i18n/format';
import { defineTexts, type TextLookup } from '../../core/i18n/texts';

const texts = defineTexts({
  only: ['course {{bearing}}', 'cap {{bearing}}'],
  first: ['first course {{bearing}}', 'premier cap {{bearing}}'],
});

/** "course 101°", or "first course 227°" for a leg with several. Empty without one. */
export const courseText = ([courseDeg, ...laterCourses]: readonly number[], t: TextLookup): string =>
  courseDeg === undefined
    ? ''
    : t(laterCourses.length > 0 ? texts.first : texts.only, { bearing: formatBearing3(courseDeg) });
