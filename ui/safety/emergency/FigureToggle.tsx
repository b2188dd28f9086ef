import { Button } from '@mantine/core';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { LongText, longTexts } from '../../core/kit/LongText';
import { Drawing, type DrawingId } from './drawings';
import styles from './emergency.module.css';
import { emergency as texts } from './emergencyTexts';

const help = longTexts(
  async () => (await import('../../../content/emergency/en')).emergencyHelp,
  async () => (await import('../../../content/emergency/fr')).emergencyHelp,
);

const DRAWINGS = {
  sun: ['sunPath', 'solarTime', 'shadowTip'],
  compass: ['compassCheck', 'compassCard', 'handAngles'],
  lat: ['findPolaris', 'southernCross', 'sunDeclination'],
  lng: ['sunGlobe', 'measureLan'],
  range: ['visibleRange', 'cloudCaps'],
  dr: ['courseErrors', 'leeway', 'drPlot'],
} satisfies Record<string, readonly DrawingId[]>;

/** A button that shows and hides a section's instructions, with their drawings. */
export function FigureToggle({ section }: { section: keyof typeof DRAWINGS }) {
  const t = useText();
  const [isShown, setShown] = useState(false);
  return (
    <>
      <div>
        <Button size="xs" aria-expanded={isShown} onClick={() => setShown(!isShown)}>
          {t(isShown ? texts.hideHelp : texts.showHelp)}
        </Button>
      </div>
      {isShown && (
        <LongText texts={help}>
          {({ howTo, captions }) => (
            <div className={styles.help}>
              {howTo[section].map((text) => (
                <p key={text}>{text}</p>
              ))}
              {DRAWINGS[section].map((id) => (
                <figure key={id} className={styles.figure}>
                  <Drawing id={id} />
                  <figcaption>{captions[id]}</figcaption>
                </figure>
              ))}
            </div>
          )}
        </LongText>
      )}
    </>
  );
}
