import { useText } from '../../core/i18n/texts';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Chip } from '../../core/kit/signals';
import styles from '../browse/browse.module.css';
import { contactRows } from '../card/contactRows';
import { FactRows } from '../card/FactRows';
import type { OsmHarbour } from '../osm/osmHarbour';
import { countryOf, type PilotPlace } from '../pilot/pilotPlaces';
import { rescueCentreAt, STANDARD_VHF_CHANNELS, vhf as texts, weatherBroadcastIn } from './vhf';

const channelText = (channel: number) => String(channel).padStart(2, '0');

/** The VHF channels of a port, its rescue centre and the weather broadcasts, and a list of the standard channels. */
export function VhfChannels({ place, record }: { place: PilotPlace; record: OsmHarbour | null }) {
  const t = useText();
  const country = countryOf(place);
  const centre = rescueCentreAt(place, country);
  const weather = weatherBroadcastIn(country);
  return (
    <Section title={t(texts.title)} note={<Chip>16 {t(texts.distress)}</Chip>}>
      {record?.vhf && (
        <>
          <FactRows rows={contactRows({ vhf: record.vhf }, t).map(([, value]) => [texts.port, value])} />
          <div className={kit.note}>{t(texts.fromOsm)}</div>
        </>
      )}
      <FactRows
        rows={[
          [texts.rescue, centre && `${centre} · 16`],
          [texts.weather, weather && t(weather)],
        ]}
      />
      <Fold head={t(texts.standard)}>
        <dl className={styles.standard}>
          {STANDARD_VHF_CHANNELS.map(([channel, use]) => (
            <div key={channel} style={{ display: 'contents' }}>
              <dt>{channelText(channel)}</dt>
              <dd>{t(use)}</dd>
            </div>
          ))}
        </dl>
      </Fold>
    </Section>
  );
}
