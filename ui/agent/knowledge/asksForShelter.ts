/** "Is it safe to leave?" doesn't ask for a harbour, "Where is it safe?" does. */
const SHELTER =
  /(?<!\p{L})(shelter\w*|refuges?|abri\w*|safe (?:harbou?r|port|place|haven|anchorage)|port sûr|(?:where|où|mettre|mise)(?!\p{L}).*(?:safe|en sécurité))(?!\p{L})/iu;

/** Whether a question asks where the boat is safe. */
export const asksForShelter = (question: string) => SHELTER.test(question);
