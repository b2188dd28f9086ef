/** Whether the system's language is French. `Intl` doesn't follow a change of it while the program runs. */
const isFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');

/**
 * Chooses the text for the console, where the page's choice of language isn't known.
 * @param {string} english
 * @param {string} french
 */
export const inSystemLanguage = (english, french) => (isFrench ? french : english);
