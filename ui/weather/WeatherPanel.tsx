import { type ComponentType, useEffect, useState } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import { lazyView } from '../core/kit/lazyView';
import { PanelsIn } from '../core/kit/PanelsIn';
import { AreaMenu } from './AreaMenu';
import { useForecastView } from './chart/useForecastView';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { modelComparison } from './models/comparisonTexts';
import { weather } from './texts';
import { ViewChoice } from './ViewChoice';
import styles from './weather.module.css';

type SectionId = 'grib' | 'models' | 'currents';

const SECTIONS: Record<SectionId, { label: Text; View: ComponentType }> = {
  grib: { label: weather.gribTab, View: lazyView(async () => (await import('./GribSection')).GribSection) },
  models: {
    label: modelComparison.tab,
    View: lazyView(async () => (await import('./models/ModelComparisonPanel')).ModelComparisonPanel),
  },
  currents: {
    label: weather.currents,
    View: () => <PanelsIn place="forecast-currents" />,
  },
};
const SECTION_IDS = Object.keys(SECTIONS) as SectionId[];

/** The forecast panel: what is drawn, how and where, with sections for files, models and currents below. */
export function WeatherPanel() {
  const t = useText();
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const [unfolded, setUnfolded] = useState<SectionId | null>(null);
  const wantForecast = useForecastView((s) => s.wantForecast);
  const use = unfolded === 'grib' ? 'file' : 'forecast';
  useEffect(() => {
    if (use === 'forecast') wantForecast();
    // The result of a GRIB download or import was shown here, so it needn't appear on the chart again.
    return useGribJob.getState().dismiss;
  }, [use, wantForecast]);
  const { label, View } = unfolded ? SECTIONS[unfolded] : {};
  return (
    <div className={styles.viewRows}>
      <ViewChoice>
        {!hasFile && <AreaMenu use={use} />}
        {SECTION_IDS.map((id) => (
          <button
            key={id}
            type="button"
            className={styles.opens}
            aria-expanded={unfolded === id}
            onClick={() => setUnfolded(unfolded === id ? null : id)}
          >
            {t(SECTIONS[id].label)}
          </button>
        ))}
      </ViewChoice>
      {View && label && (
        <section className={styles.unfolded} aria-label={t(label)}>
          <View />
        </section>
      )}
    </div>
  );
}
