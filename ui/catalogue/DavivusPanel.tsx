/*
 * Shows either a searchable list of long voyages or the page of one of them, depending on the id
 * in the selection store. The list turns the fixed plans into rows with translated names, and adds
 * a filter by type and two sort orders to what `CatalogueList` offers. Opening a row passes its id
 * to `selectDavivu`, and the panel looks up the plan again from the stored id.
 */
import { useMemo } from 'react';
import { useContentLanguage } from '../core/i18n/language';
import { textsIn, useText } from '../core/i18n/texts';
import type { Filter, Order } from '../core/kit/browsing';
import { areaOf } from './areas';
import { type CatalogueItem, CatalogueList } from './CatalogueList';
import { planTypes, catalogue as texts } from './catalogueTexts';
import { groupName, voyageName } from './names';
import { OCEANS } from './oceans';
import {
  DAVIVUS,
  type DavivuPlan,
  dangersOf,
  findDavivuById,
  type PlanType,
  routeRefs,
  routesOf,
} from './passages';
import { selectDavivu } from './selectCatalogRoute';
import { useSelectedPassageRoute } from './useSelectedPassageRoute';
import { VoyagePage } from './VoyagePage';
import { placesOf, recommendedTime, totalDistanceNm } from './voyageLegs';

interface VoyageItem extends CatalogueItem {
  type: PlanType;
}

/** The tab "Voyages": the list of long voyages, or the page of the chosen one. The code calls a voyage a "davivu". */
export function DavivusPanel() {
  // An id that matches no plan leads back to the list. The key on the page makes React mount it
  // anew for another voyage, so no local state carries over.
  const plan = findDavivuById(useSelectedPassageRoute((s) => s.selectedDavivuId));
  return plan ? <VoyagePage key={plan.id} plan={plan} /> : <VoyageList />;
}

/**
 * Joins the id with the voyage, group and place names in English and then French, separated by " /
 * ". A search therefore finds a voyage by its French name while the interface is in English.
 */
function searchedTextOf(plan: DavivuPlan): string {
  const names = (['en', 'fr'] as const).flatMap((language) => {
    const t = textsIn(language);
    const places = placesOf(plan).map((area) => t(areaOf(area).text));
    return [voyageName(plan, t), groupName(plan, t), ...places];
  });
  return [plan.id, ...names].join(' / ');
}

function VoyageList() {
  const t = useText();
  const language = useContentLanguage();
  // The storm months come from the first passage of the plan, while the dangers are gathered from
  // its passages and listed once each.
  const items = useMemo(
    () =>
      DAVIVUS.map(
        (plan): VoyageItem => ({
          id: plan.id,
          name: voyageName(plan, t),
          ocean: plan.ocean,
          type: plan.type,
          season: recommendedTime(plan),
          storms: routesOf(plan)[0]?.tropicalStorms ?? [],
          dangers: [...new Set(routesOf(plan).flatMap(dangersOf))],
          distanceNm: totalDistanceNm(plan),
          parts: t(texts.passages, { count: routeRefs(plan).length }),
          searchedText: searchedTextOf(plan),
        }),
      ),
    [t],
  );
  // Depends on the language as well as the texts, because `localeCompare` orders accented letters
  // by the rules of that language.
  const { oceans, filters, orders } = useMemo(() => {
    const byName = (a: CatalogueItem, b: CatalogueItem) => a.name.localeCompare(b.name, language);
    const type: Filter<VoyageItem> = {
      id: 'type',
      label: t(texts.kind),
      options: Object.entries(planTypes).map(([id, label]) => ({ id, label: t(label) })),
      optionOf: (voyage) => voyage.type,
    };
    const longest: Order<VoyageItem> = {
      id: 'distance',
      label: t(texts.byDistance),
      // Longest first: for 1200 and 3000 NM the result is 1800, which puts the second voyage
      // ahead. Equal distances give 0, and the name decides.
      compare: (a, b) => b.distanceNm - a.distanceNm || byName(a, b),
    };
    return {
      oceans: Object.entries(OCEANS).map(([id, { label, colour }]) => ({ id, label: t(label), colour })),
      filters: [type],
      orders: [{ id: 'name', label: 'A → Z', compare: byName }, longest],
    };
  }, [t, language]);
  return (
    <CatalogueList
      id="voyages"
      placeholder={t(texts.searchVoyages)}
      none={t(texts.noVoyages)}
      items={items}
      oceans={oceans}
      filters={filters}
      orders={orders}
      onOpen={({ id }) => selectDavivu(id)}
    />
  );
}
