/*
 * Shows the boat's speeds on two gauges, its heading on a small compass rose, and course, heel and
 * position as text. NavigationInstrument reads the navigation group and the ages once and passes
 * both to HeadingCourseAndHeel, which chooses between the true and the magnetic heading. Speeds
 * arrive in metres per second and angles in radians; they are converted here, and null stays null
 * until a placeholder replaces it. Each value takes its age from the path it was read from, and an
 * old value fades.
 */
import { radToDeg } from '../../../common/angles';
import { formatPosition } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { headingOf, isByCompass, type NavigationReadings } from '../signalk/instrumentSnapshot';
import type { Ages } from '../signalk/readingAge';
import { ifKnown, msToKnots } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import { ArcGauge } from './ArcGauge';
import styles from './instruments.module.css';
import { instruments } from './instrumentTexts';
import { Instrument, Reading, threeFigures } from './Reading';

/** Speeds, heading, course, heel and position. */
export function NavigationInstrument() {
  const t = useText();
  const navigation = useReadings((data) => data.navigation);
  const ages = useAges();
  // Without a position the note in the title is left out altogether, while the other values keep a
  // placeholder.
  const { position } = navigation;
  const positionAge = ages['navigation.position'];
  return (
    <Instrument
      title={t(instruments.navigation)}
      note={
        position && (
          <Tooltip content={t(instruments.posTooltip)} position="top">
            <span className={positionAge ? styles.old : styles.soft}>
              {formatPosition(position.latitude, position.longitude)}
              {positionAge && <span className={styles.age}>{positionAge}</span>}
            </span>
          </Tooltip>
        )
      }
    >
      <div className={styles.side}>
        <Tooltip content={t(instruments.sogTooltip)} position="top">
          <div>
            <ArcGauge
              value={ifKnown(navigation.speedOverGround, msToKnots)}
              max={15}
              label="SOG"
              unit="kts"
              colour="#facc15"
              age={ages['navigation.speedOverGround']}
            />
          </div>
        </Tooltip>
        <Tooltip content={t(instruments.stwTooltip)} position="top">
          <div>
            <ArcGauge
              value={ifKnown(navigation.speedThroughWater, msToKnots)}
              max={15}
              label="STW"
              unit="kts"
              colour="#38bdf8"
              age={ages['navigation.speedThroughWater']}
            />
          </div>
        </Tooltip>
        <HeadingCourseAndHeel navigation={navigation} ages={ages} />
      </div>
    </Instrument>
  );
}

function HeadingCourseAndHeel({ navigation, ages }: { navigation: NavigationReadings; ages: Ages }) {
  const t = useText();
  // Heel is signed and in radians, but it is shown without its side: -0.2 rad reads 11°. Its row
  // is missing when the boat reports no heel.
  const { headingTrue, headingMagnetic, heel } = navigation;
  // The choice depends on both ages. An old true heading gives way to a fresh magnetic one, but if
  // both are old, the true one stays and fades. If the true one is missing, the magnetic one is
  // used whatever its age.
  const trueAge = ages['navigation.headingTrue'];
  const magneticAge = ages['navigation.headingMagnetic'];
  // The magnetic heading replaces a true one that is missing or old.
  const isFromCompass = headingTrue === null || (trueAge && headingMagnetic !== null && !magneticAge);
  // Removing the true heading from a copy lets headingOf and isByCompass work from the same
  // choice, so the number and its label agree. The reading itself is left unchanged.
  const shown = isFromCompass ? { ...navigation, headingTrue: null } : navigation;
  const heading = ifKnown(headingOf(shown), radToDeg);
  // The age must follow the chosen source; otherwise a fresh magnetic heading would fade because
  // the true one is old.
  const headingAge = isFromCompass ? magneticAge : trueAge;
  const isMagnetic = isByCompass(shown);
  return (
    <div className={styles.courses}>
      <CompassRose heading={heading} isOld={headingAge !== undefined} />
      <Reading
        label={isMagnetic ? 'HDG M' : 'HDG'}
        tooltip={t(isMagnetic ? instruments.hdgCompassTooltip : instruments.hdgTooltip)}
        value={threeFigures(heading)}
        unknown="---"
        scale="#fb923c"
        age={headingAge}
      />
      <Reading
        label="COG"
        tooltip={t(instruments.cogTooltip)}
        value={threeFigures(ifKnown(navigation.courseOverGround, radToDeg))}
        unknown="---"
        age={ages['navigation.courseOverGroundTrue']}
      />
      {heel !== null && (
        <Reading
          label={t(instruments.heel).toUpperCase()}
          tooltip={t(instruments.heelTooltip)}
          value={`${Math.abs(radToDeg(heel)).toFixed(0)}°`}
          age={ages['navigation.attitude']}
        />
      )}
    </div>
  );
}

/**
 * The view box is centred on 0, so a rotation needs no centre point, and the needle is drawn
 * pointing up, which is north. A heading of 90 turns it to the right. The top has the letter N in
 * place of a tick. With a null heading the rose stays, without a needle.
 */
function CompassRose({ heading, isOld }: { heading: number | null; isOld: boolean }) {
  return (
    <svg className={styles.compass} width="34" height="34" viewBox="-17 -17 34 34" aria-hidden="true">
      <circle className={styles.roseEdge} r="16" />
      {[90, 180, 270].map((angle) => (
        <line key={angle} className={styles.tick} y1="-16" y2="-12" transform={`rotate(${angle})`} />
      ))}
      <text className={styles.north} y="-10">
        N
      </text>
      {heading !== null && (
        <path
          className={`${styles.heading} ${isOld ? styles.faded : ''}`}
          d="M0-13L4 4H-4Z"
          transform={`rotate(${Math.round(heading)})`}
        />
      )}
    </svg>
  );
}
