import { Text } from '@mantine/core';
import { DateTimePicker } from '@mantine/dates';
import '@mantine/dates/styles.css';
import { localZone, onThisClock } from '../i18n/clock';
import { useCalendar } from './useCalendar';

/** The value in the format that the picker expects: "2026-12-20 06:30:00". */
function toInputValue(date: Date, inUtc: boolean): string {
  const offsetMs = inUtc ? 0 : date.getTimezoneOffset() * 60_000;
  return new Date(date.getTime() - offsetMs).toISOString().slice(0, 19).replace('T', ' ');
}

interface DateTimeFieldProps {
  label: string;
  value: Date;
  /** The field is in UTC and shows the local time beside it; otherwise it is in local time. */
  inUtc?: boolean;
  disabled?: boolean;
  onChange(chosen: Date): void;
}

/** A field for a date and time. It always names its time zone. */
export function DateTimeField({ label, value, inUtc = false, disabled, onChange }: DateTimeFieldProps) {
  const calendar = useCalendar();
  const timeHere = inUtc && onThisClock(value.getTime());
  const zone = inUtc ? 'UTC' : localZone(value.getTime());
  return (
    <DateTimePicker
      style={{ flex: 1 }}
      aria-label={label}
      {...calendar}
      valueFormat={`ddd D MMM YYYY HH:mm [${zone}]`}
      timePickerProps={{ rightSection: zone, rightSectionWidth: 72, rightSectionPointerEvents: 'none' }}
      disabled={disabled}
      rightSection={
        timeHere && (
          <Text size="sm" c="dimmed">
            {timeHere}
          </Text>
        )
      }
      rightSectionWidth={timeHere ? 132 : undefined}
      rightSectionPointerEvents="none"
      value={toInputValue(value, inUtc)}
      onChange={(text) => {
        const chosen = new Date(`${text?.replace(' ', 'T') ?? ''}${inUtc ? 'Z' : ''}`);
        if (!Number.isNaN(chosen.getTime())) onChange(chosen);
      }}
    />
  );
}
