import { Button, Select, TextInput } from '@mantine/core';
import { Moon, Sun, Trash2, UserPlus, Users } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { Empty } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { offerUndo } from '../../core/kit/undo';
import { setCrew, useWatches } from './useWatches';
import styles from './watches.module.css';
import { watchSchedule as texts } from './watchScheduleTexts';
import { CREW_ROLES, newMember, validateWatchSystem, type WatchCrewMember } from './watchSystem';

const ROLES: Record<WatchCrewMember['role'], Text> = {
  skipper: texts.roleSkipper,
  crew: texts.roleCrew,
  onCall: texts.roleOnCall,
};

/** The crew: adding and removing people, their roles, and warnings on the chosen watch system. */
export function CrewTab() {
  const t = useText();
  const crew = useWatches((s) => s.crew);
  const systemType = useWatches((s) => s.systemType);
  const [name, setName] = useState('');
  const add = (event: FormEvent) => {
    event.preventDefault();
    if (!name.trim()) return;
    setCrew([...crew, newMember(crew, name.trim())]);
    setName('');
  };
  return (
    <>
      <p className={kit.note}>{t(texts.infoBox)}</p>
      {crew.length === 0 ? (
        <Empty icon={Users}>{t(texts.noCrew)}</Empty>
      ) : (
        <div className={styles.crew}>
          {crew.map((member) => (
            <Member key={member.id} member={member} />
          ))}
        </div>
      )}
      <form className={styles.line} onSubmit={add}>
        <TextInput
          className={styles.wide}
          aria-label={t(texts.addCrewPlaceholder)}
          placeholder={t(texts.addCrewPlaceholder)}
          value={name}
          onChange={({ currentTarget }) => setName(currentTarget.value)}
        />
        <Button type="submit" leftSection={<UserPlus size={16} aria-hidden />} disabled={!name.trim()}>
          {t(texts.add)}
        </Button>
      </form>
      {crew.length > 0 &&
        validateWatchSystem(systemType, crew).map((warning) => (
          <Notice key={'name' in warning ? warning.name : warning.type} signal="warn">
            {warning.type === 'solo-watch'
              ? t(texts.warnSoloWatch, { detail: warning.name })
              : t(warning.type === 'too-few' ? texts.warnTooFew : texts.warnUnevenGroups)}
          </Notice>
        ))}
    </>
  );
}

/** A crew member with role and night preference. */
function Member({ member }: { member: WatchCrewMember }) {
  const t = useText();
  const { id, name, role, nightPref, color } = member;
  const change = (changes: Partial<WatchCrewMember>) =>
    setCrew(useWatches.getState().crew.map((other) => (other.id === id ? { ...other, ...changes } : other)));
  const remove = () => {
    const { crew } = useWatches.getState();
    const index = crew.findIndex((other) => other.id === id);
    setCrew(crew.toSpliced(index, 1));
    offerUndo({ text: texts.removed, values: { name } }, () =>
      setCrew(useWatches.getState().crew.toSpliced(index, 0, member)),
    );
  };
  /** Sets or clears one preference, and clears the other one. */
  const prefer = (key: keyof typeof nightPref) =>
    change({ nightPref: { avoidNight: false, preferNight: false, [key]: !nightPref[key] } });
  return (
    <Row
      actions={
        <>
          <Select
            className={styles.role}
            aria-label={t(texts.role, { name })}
            allowDeselect={false}
            data={CREW_ROLES.map((value) => ({ value, label: t(ROLES[value]) }))}
            value={role}
            onChange={(chosen) => chosen && change({ role: chosen as WatchCrewMember['role'] })}
          />
          <IconButton
            icon={Sun}
            label={t(texts.avoidNight)}
            aria-pressed={nightPref.avoidNight}
            onClick={() => prefer('avoidNight')}
          />
          <IconButton
            icon={Moon}
            label={t(texts.preferNight)}
            aria-pressed={nightPref.preferNight}
            onClick={() => prefer('preferNight')}
          />
          <IconButton icon={Trash2} label={t(texts.remove, { name })} onClick={remove} />
        </>
      }
    >
      <span className={styles.dot} style={{ background: color }} /> {name}
    </Row>
  );
}
