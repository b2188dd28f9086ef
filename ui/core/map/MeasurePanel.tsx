/*
 * Shows the measured path as figures, depending on how many points there are. Without points there
 * is a hint, with one point just the buttons, and from two points on also the total and a row for
 * each segment. The panel keeps no state: the buttons call `onUndo` and `onClear`, and the owner
 * of `points` has to change the list.
 */
import { Button, Group } from '@mantine/core';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { formatNumber } from '../i18n/format';
import { useText } from '../i18n/texts';
import { Figures } from '../kit/Figures';
import { Row } from '../kit/lists';
import { Section } from '../kit/Panel';
import { mapTools } from './mapTexts';
import { measuredText } from './measuredText';

interface MeasurePanelProps {
  points: readonly LatLng[];
  onUndo: () => void;
  onClear: () => void;
}

/** The panel of the measuring tool: the total distance, and each segment's bearing and length. */
export function MeasurePanel({ points, onUndo, onClear }: MeasurePanelProps) {
  const t = useText();
  return (
    <>
      {points.length === 0 && t(mapTools.measureEmpty)}
      {points.length > 1 && (
        <>
          <Figures
            figures={[{ label: t(mapTools.total), value: formatNumber(pathLengthNm(points), 2), unit: 'NM' }]}
          />
          <Section title={t(mapTools.segments)}>
            <div style={{ maxHeight: 220, overflow: 'auto' }}>
              {segments(points).map(({ to, text }) => (
                <Row key={to} actions={<span>{text}</span>}>
                  {to - 1} → {to}
                </Row>
              ))}
            </div>
          </Section>
        </>
      )}
      {points.length > 0 && (
        <Group gap="sm" mt="md">
          <Button onClick={onUndo}>{t(mapTools.undoPoint)}</Button>
          <Button onClick={onClear}>{t(mapTools.clearPoints)}</Button>
        </Group>
      )}
    </>
  );
}

/** The text of each segment, with the number of the point at its end. */
function segments(points: readonly LatLng[]) {
  // Dropping the first point makes `index` that of the segment's start in the full list. For
  // points A, B and C, the first round has B with index 0, so `from` is A and `to` is 2, shown as
  // 1 → 2.
  return points.slice(1).map((point, index) => {
    // `index` stays below the last index of `points`, so the fallback just satisfies the type.
    const from = points[index] ?? point;
    return { to: index + 2, text: measuredText(from, point) };
  });
}
