import { DateTimePicker } from '@mantine/dates';
import '@mantine/dates/styles.css';
import { useCalendar } from './useCalendar';

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "2026-12-20 06:30:00" in local time, as the field wants it. */
function toLocalInputValue(date: Date): string {
  const day = [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-');
  return `${day} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}:00`;
}

interface DateTimeFieldProps {
  label: string;
  value: Date;
  disabled?: boolean;
  onChange(chosen: Date): void;
}

/** A day and time in the sailor's own zone. */
export function DateTimeField({ label, value, disabled, onChange }: DateTimeFieldProps) {
  const calendar = useCalendar();
  return (
    <DateTimePicker
      style={{ flex: 1 }}
      aria-label={label}
      {...calendar}
      valueFormat="ddd D MMM YYYY HH:mm"
      disabled={disabled}
      value={toLocalInputValue(value)}
      onChange={(text) => {
        const chosen = new Date(text?.replace(' ', 'T') ?? '');
        if (!Number.isNaN(chosen.getTime())) onChange(chosen);
      }}
    />
  );
}
