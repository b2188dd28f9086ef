/*
 * Asks the language model for a welcome that suits the profile, and collects the streamed reply
 * into one text. Each way of getting no text ends in null, so the caller has a single case to
 * handle.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import { isLlmReachable, streamChatCompletion } from '../../core/net/languageModel';
import type { OnboardingProfile } from './profile';

const ONBOARDING_WELCOME_PROMPT = `You are Brivanta onboarding assistant. The user just configured their sailing profile.
Given their profile, write a SHORT welcome message (3-4 sentences max) with:
1. A personalized tip based on their boat type and experience
2. A suggestion for what to explore first in the app
3. One seasonal tip for their cruising zone

Be warm but concise. Use nautical language appropriately for their experience level.`;

/** Lets the language model write a short welcome. Returns null if there is no model or it fails. */
export async function generateOnboardingWelcome(
  { boatType, boatLength, cruisingZone, experience }: OnboardingProfile,
  language: ContentLanguage,
): Promise<string | null> {
  if (!(await isLlmReachable())) return null;
  const content = `Boat: ${boatType}, Length: ${boatLength}, Zone: ${cruisingZone}, Experience: ${experience}. Language: ${language}`;
  let text = '';
  try {
    const reply = streamChatCompletion({
      systemPrompt: ONBOARDING_WELCOME_PROMPT,
      messages: [{ role: 'user', content }],
      temperature: 0.7,
      maxTokens: 300,
    });
    // Inside the `try`, because a stream can also fail between two pieces, when part of the text
    // is already there.
    for await (const piece of reply) text += piece;
  } catch {
    return null; // an incomplete text isn't shown
  }
  // A reply of blanks only counts as none, so the closing page doesn't wait with an empty welcome.
  return text.trim() || null;
}
