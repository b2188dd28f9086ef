import { Text } from '@mantine/core';
import { DateTimePicker } from '@mantine/dates';
import '@mantine/dates/styles.css';
import { localZone, onThisClock } from '../i18n/clock';
import { useCalendar } from './useCalendar';

/** "2026-12-20 06:30:00", as the field wants it. */
function toInputValue(date: Date, inUtc: boolean): string {
  const offsetMs = inUtc ? 0 : date.getTimezoneOffset() * 60_000;
  return new Date(date.getTime() - offsetMs).toISOString().slice(0, 19).replace('T', ' ');
}

interface DateTimeFieldProps {
  label: string;
  value: Date;
  /** As the forecast's times are, with this computer's clock beside it. Else the field shows that clock. */
  inUtc?: boolean;
  disabled?: boolean;
  onChange(chosen: Date): void;
}

/** A day and time, which names its zone. */
export function DateTimeField({ label, value, inUtc = false, disabled, onChange }: DateTimeFieldProps) {
  const calendar = useCalendar();
  const beside = inUtc && onThisClock(value.getTime());
  const zone = inUtc ? 'UTC' : localZone(value.getTime());
  return (
    <DateTimePicker
      style={{ flex: 1 }}
      aria-label={label}
      {...calendar}
      valueFormat={`ddd D MMM YYYY HH:mm [${zone}]`}
      disabled={disabled}
      rightSection={
        beside && (
          <Text size="sm" c="dimmed">
            {beside}
          </Text>
        )
      }
      rightSectionWidth={beside ? 132 : undefined}
      rightSectionPointerEvents="none"
      value={toInputValue(value, inUtc)}
      onChange={(text) => {
        const chosen = new Date(`${text?.replace(' ', 'T') ?? ''}${inUtc ? 'Z' : ''}`);
        if (!Number.isNaN(chosen.getTime())) onChange(chosen);
      }}
    />
  );
}
