import { divIcon, type LayerGroup, marker, polyline } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { chartLine, unwrapLongitude } from '../../../common/sphere';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { ChartNote } from '../../core/map/ChartNote';
import { casedLine } from '../../core/map/casedLine';
import chartLabel from '../../core/map/chartLabel.module.css';
import { escapeHtml } from '../../core/map/markup';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { POI_KINDS } from '../../harbours/pilot/poiKinds';
import { shelter } from '../texts';
import { ShelterFacts } from './ShelterCandidateCard';
import styles from './shelter.module.css';
import type { ShelterCandidate } from './shelters';
import { shelterTexts as texts } from './shelterTexts';
import { selectedShelter, selectShelter, useShelterSearch } from './useShelterSearch';

const TABLE: PlaceTable<ShelterCandidate & Place> = {
  title: shelter.layer,
  kinds: POI_KINDS,
  label: ({ name, distanceNm }) => `${name} · ${formatNumber(distanceNm, 1)} NM`,
  facts: ({ distanceNm, etaHours, protectionScore }) => [
    [
      `${formatNumber(distanceNm, 1)} NM`,
      formatEtaHours(etaHours),
      ...(protectionScore === null ? [] : [`${protectionScore} %`]),
    ].join(' · '),
  ],
};

const WAY_COLOUR = '#22d3ee';
const DEMONSTRATION_COLOUR = '#a78bfa';

/** Draws the danger ahead, the shelters, and the way to the selected one. In a demonstration also its made-up route. */
export function ShelterSearchLayer() {
  const t = useText();
  const centreLng = useCentreLongitude();
  const { danger, candidates, demonstration, isDismissed } = useShelterSearch();
  const selected = useShelterSearch(selectedShelter);
  const alert = isDismissed ? null : danger?.alert;
  const way = selected?.way;
  const draw = useCallback(
    (group: LayerGroup) => {
      if (demonstration) {
        const line = { color: DEMONSTRATION_COLOUR, weight: 2, dashArray: '6 4', interactive: false };
        polyline(chartLine(demonstration), line).addTo(group);
        for (const { lat, lng, name } of demonstration) {
          const html = `<span class="${chartLabel.label}">${escapeHtml(t(name))}</span>`;
          marker([lat, lng], {
            icon: divIcon({ className: '', html, iconAnchor: [-12, 20] }),
            interactive: false,
          }).addTo(group);
        }
      }
      if (way)
        casedLine(chartLine(way), { color: WAY_COLOUR, dashArray: '8 6', interactive: false }).addTo(group);
      if (!alert) return;
      const icon = divIcon({
        className: '',
        html: `<div class="${styles.danger}">!</div>`,
        iconSize: [32, 32],
      });
      marker([alert.lat, unwrapLongitude(alert.lng, centreLng)], {
        icon,
        interactive: false,
        zIndexOffset: 600,
      }).addTo(group);
    },
    [demonstration, way, alert, centreLng, t],
  );
  useLayerGroup(draw);
  return (
    <>
      <PlacesLayer table={TABLE} places={candidates}>
        {(candidate) => <ShelterInPopup candidate={candidate} />}
      </PlacesLayer>
      {demonstration && (
        <ChartNote>
          <Notice signal="info">{t(texts.simulated)}</Notice>
        </ChartNote>
      )}
    </>
  );
}

/** The content of a shelter's popup. Opening it selects the shelter. */
function ShelterInPopup({ candidate }: { candidate: ShelterCandidate }) {
  useEffect(() => selectShelter(candidate.id), [candidate.id]);
  return <ShelterFacts candidate={candidate} />;
}
