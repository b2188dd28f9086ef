import { areaOf } from '../../catalogue/areas';
import { dangers, catalogue as passageTexts } from '../../catalogue/catalogueTexts';
import { routeName, voyageName } from '../../catalogue/names';
import { type CruisingRoute, type DAVIVUS, dangersOf } from '../../catalogue/passages';
import { placesOf, recommendedTime, totalDistanceNm } from '../../catalogue/voyageLegs';
import { formatCount } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { isInSeason, monthName, type Season, seasonText } from '../../core/i18n/seasons';
import { type Text, textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import type { ClearanceCountry } from '../../countries/clearance';
import { page as countryTexts } from '../../countries/countryTexts';
import { countryName, portName } from '../../countries/destinations';
import { knowledge as texts } from '../agentTexts';

/** What a question is about. */
export type Topic = 'formalities' | 'harbours' | 'passages';

export const joinLines = (...parts: unknown[]) => parts.filter(Boolean).join('\n');

/** Loads the program's texts about countries and passages in one language. */
export async function loadContent(language: ContentLanguage) {
  const [{ countries }, { passages }] = await (language === 'fr'
    ? Promise.all([import('../../../content/countries/fr'), import('../../../content/passages/fr')])
    : Promise.all([import('../../../content/countries/en'), import('../../../content/passages/en')]));
  return { countries, passages };
}
export type Content = Awaited<ReturnType<typeof loadContent>>;

/** Returns functions that write the sources of an answer, which both the sailor and the language model read. */
export function createSourceWriter(language: ContentLanguage, content: Content, months: readonly number[]) {
  const t = textsIn(language);
  const season = (months: Season) => seasonText(months, language);
  const fact = (label: Text, value: string) => t(texts.fact, { label: t(label), value });

  const passage = (route: CruisingRoute): FoundPassage => {
    const { id, bestTime, tropicalStorms, variants } = route;
    const nm = variants[0]?.distanceNm;
    const about = months.map((month) => {
      const named = { month: monthName(month, language) };
      if (isInSeason(tropicalStorms ?? [], month)) return t(passageTexts.stormsNow, named);
      return t(isInSeason(bestTime, month) ? texts.inSeason : texts.offSeason, named);
    });
    return {
      section: `${routeName(route, t)} (${id})`,
      text: joinLines(
        fact(passageTexts.bestTime, season(bestTime)) + (nm ? ` · ${formatCount(nm, language)} NM` : ''),
        tropicalStorms?.length && fact(passageTexts.stormSeason, season(tropicalStorms)),
        ...about,
        dangersOf(route)
          .map((danger) => t(dangers[danger]))
          .join(' · '),
        (content.passages.routes as Readonly<Record<string, string>>)[id],
      ),
      opens: `passage:${id}`,
    };
  };

  /** A voyage is a chain of passages. The code calls it a "davivu". */
  const voyage = (plan: (typeof DAVIVUS)[number]): FoundPassage => ({
    section: `${voyageName(plan, t)} (${plan.id})`,
    text: joinLines(
      `${fact(passageTexts.bestTime, season(recommendedTime(plan)))} · ${formatCount(totalDistanceNm(plan), language)} NM`,
      placesOf(plan)
        .map((area) => t(areaOf(area).text))
        .join(' → '),
    ),
    opens: `voyage:${plan.id}`,
  });

  const ports = (country: ClearanceCountry) =>
    country.portsOfEntry.length > 0 &&
    fact(
      countryTexts.portsOfEntry,
      country.portsOfEntry.map((port) => portName(country, port, language)).join(', '),
    );

  const country = (guide: ClearanceCountry, topic: Topic, isBrief: boolean): FoundPassage => {
    const { id, storms, needsPermit, documents, isSchengen, isEu } = guide;
    const guideTexts = content.countries;
    const required = documents.filter(({ required }) => required).map(({ name }) => t(name));
    const papers = [
      guideTexts.formalities[id],
      isSchengen && guideTexts.schengen,
      isEu && guideTexts.eu,
      fact(texts.documents, required.join(', ')),
    ];
    return {
      section: countryName(guide, language),
      text: joinLines(
        topic !== 'formalities' && !isBrief && guideTexts.introduction[id],
        ports(guide),
        needsPermit && t(countryTexts.permitNeeded),
        storms && topic !== 'formalities' && fact(countryTexts.storms, season(storms.months)),
        ...(topic === 'formalities' && !isBrief ? papers : []),
      ),
      opens: `country:${id}`,
    };
  };

  /** The formalities that are the same in every country. */
  const everywhere = (): FoundPassage => ({
    section: t(texts.everywhere),
    text: joinLines(content.countries.everywhere, t(countryTexts.written), t(countryTexts.asFarAsKnown)),
  });

  return { passage, voyage, country, everywhere };
}
export type SourceWriter = ReturnType<typeof createSourceWriter>;
