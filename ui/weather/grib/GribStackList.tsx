/*
 * Lists the files of a merged stack with the groups of fields that each one adds, and lets the
 * user remove a file. The stack and the contributions run in parallel, so the same index joins a
 * file to its fields. The field names are reduced to a few groups to keep a row short.
 */
import { X } from 'lucide-react';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Chip } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import type { GribField } from './decode/gribFile';
import { useGribStack } from './files/useGribStack';
import gribStyles from './grib.module.css';
import { gribFields, gribImport } from './texts';

/**
 * The order of the tests matters: a name that begins with "windWave" also begins with "wind" and
 * would land among the winds if that test came first. Whatever matches nothing ends as sea level,
 * so a new kind of field needs its own line.
 */
function groupOf(field: GribField) {
  if (field.startsWith('windWave')) return gribFields.windWaves;
  if (field.startsWith('wind')) return gribFields.wind;
  if (field.startsWith('wave')) return gribFields.waves;
  if (field.startsWith('swell')) return gribFields.swell;
  if (field.startsWith('secondary')) return gribFields.secondarySwell;
  if (field.startsWith('ocean')) return gribFields.currents;
  if (field === 'temperature') return gribFields.temperature;
  return field === 'pressure' ? gribFields.pressure : gribFields.seaLevel;
}

/** The names of the fields' groups, each once: "wind, pressure". */
function gribFieldGroupsLabel(fields: readonly GribField[], t: TextLookup): string {
  // The set drops repeats and keeps the order of first appearance. A file without fields gives an
  // empty text, which becomes a dash.
  return [...new Set(fields.map(groupOf))].map((group) => t(group)).join(', ') || '—';
}

/**
 * The merged GRIB files, each with the fields that it contributes. "P" is the newest run; "S1", "S2" and so on fill in what it
 * lacks.
 */
export function GribStackList() {
  const t = useText();
  const { stack, contributions, removeGribs } = useGribStack();
  // A single file is not a merge, so the list stays away until there are two.
  if (stack.length < 2) return null;
  return (
    <Section title={t(gribImport.merged)}>
      {stack.map((file, i) => {
        const remove = t(gribImport.remove, { filename: file.filename });
        return (
          <Row
            key={`${i} ${file.filename}`}
            actions={<IconButton icon={X} label={remove} onClick={() => removeGribs([file])} />}
          >
            <div className={gribStyles.file}>
              <Tooltip content={file.filename}>
                <div>
                  <Chip>{i === 0 ? 'P' : `S${i}`}</Chip> {file.filename}
                </div>
              </Tooltip>
              <span className={kit.soft}>
                {gribFieldGroupsLabel(contributions[i]?.fieldsCovered ?? [], t)}
              </span>
            </div>
          </Row>
        );
      })}
    </Section>
  );
}
