import { asksForShelter } from './asksForShelter';
import { foldedWords } from './namedPlaces';
import type { Topic } from './sourceWriter';

const FORMALITIES =
  /\b(clearance|clear in|formalit\w+|customs|douanes?|immigration|visas?|check in|ports? (of entry|d entree)|permits?|permis|documents?|papers|papiers|zarpe|q flag|pavillon|declarations?|entry|entree)\b/;
const HARBOURS =
  /\b(harbou?rs?|ports?|marinas?|anchor\w*|mouill\w+|ancr\w+|berths?|moorings?|shelter\w*|refuges?|abri\w*|fuel|diesel|carburant|ga[sz]oil|gazole)\b/;

/** What a question asks about. */
export function topicOf(question: string): Topic {
  const questionText = foldedWords(question).join(' ');
  if (FORMALITIES.test(questionText)) return 'formalities';
  return HARBOURS.test(questionText) || asksForShelter(question) ? 'harbours' : 'passages';
}
