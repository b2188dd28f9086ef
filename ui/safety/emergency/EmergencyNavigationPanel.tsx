import { Button } from '@mantine/core';
import {
  Binoculars,
  Bot,
  Compass,
  type LucideIcon,
  MoveHorizontal,
  MoveVertical,
  Spline,
  Sun,
} from 'lucide-react';
import { type ComponentType, useState } from 'react';
import { formatLatLng2 } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Assistant } from './Assistant';
import styles from './emergency.module.css';
import { emergency as texts } from './emergencyTexts';
import { DeadReckoningSection, RangeSection } from './RuleSections';
import { CollapsibleSection } from './rows';
import { LatitudeSection, LongitudeSection } from './SightSections';
import { CompassSection, SunSection } from './SunSections';
import { useSightPlace } from './sightPlace';

const EMERGENCY_SECTIONS = ['sun', 'compass', 'lat', 'lng', 'range', 'dr', 'ai'] as const;
type SectionId = (typeof EMERGENCY_SECTIONS)[number];

const SECTIONS: Record<SectionId, { icon: LucideIcon; title: Text; view: ComponentType }> = {
  sun: { icon: Sun, title: texts.sunCompass, view: SunSection },
  compass: { icon: Compass, title: texts.compassCheck, view: CompassSection },
  lat: { icon: MoveVertical, title: texts.latitude, view: LatitudeSection },
  lng: { icon: MoveHorizontal, title: texts.longitude, view: LongitudeSection },
  range: { icon: Binoculars, title: texts.visibleRange, view: RangeSection },
  dr: { icon: Spline, title: texts.drErrors, view: DeadReckoningSection },
  ai: { icon: Bot, title: texts.aiAssistant, view: Assistant },
};

/** The tab "Emergency": navigation by sun, stars and a watch when the instruments have failed. */
export function EmergencyNavigationPanel() {
  const t = useText();
  const [openSections, setOpenSections] = useState<readonly SectionId[]>(['sun']);
  const isAllOpen = openSections.length === EMERGENCY_SECTIONS.length;
  const toggle = (id: SectionId) =>
    setOpenSections(
      openSections.includes(id) ? openSections.filter((openId) => openId !== id) : [...openSections, id],
    );
  return (
    <div className={styles.panel}>
      <div className={kit.titleLine}>
        <Sun size={20} aria-hidden />
        <h2>{t(texts.title)}</h2>
        <Button size="xs" onClick={() => setOpenSections(isAllOpen ? [] : EMERGENCY_SECTIONS)}>
          {t(isAllOpen ? texts.collapseAll : texts.expandAll)}
        </Button>
      </div>
      <p className={styles.soft}>{t(texts.subtitle)}</p>
      <PlaceLine />
      <div>
        {EMERGENCY_SECTIONS.map((id) => {
          const { icon, title, view: View } = SECTIONS[id];
          return (
            <CollapsibleSection
              key={id}
              icon={icon}
              title={t(title)}
              isOpen={openSections.includes(id)}
              onToggle={() => toggle(id)}
            >
              <View />
            </CollapsibleSection>
          );
        })}
      </div>
      <p className={styles.soft}>{t(texts.source)}</p>
    </div>
  );
}

/** The position for which the sections are computed. */
function PlaceLine() {
  const t = useText();
  const { place } = useSightPlace();
  return (
    <p style={{ margin: 0 }}>
      {t(place.isBoat ? texts.forBoat : texts.forChart)} <b>{formatLatLng2(place.lat, place.lng)}</b>{' '}
      {place.withinNm !== null &&
        place.withinNm >= 1 &&
        t(texts.withoutFix, { miles: Math.ceil(place.withinNm) })}
    </p>
  );
}
