import '@mantine/dates/styles.css';
import { DatePickerInput } from '@mantine/dates';
import { Calendar } from 'lucide-react';
import { useCalendar } from './useCalendar';

interface DateFieldProps {
  label: string;
  /** "2026-12-20" */
  value: string;
  onChange: (date: string) => void;
}

/** A field for a date. The browser's own date field isn't used, because its calendar stays white in night mode. */
export function DateField({ label, value, onChange }: DateFieldProps) {
  const calendar = useCalendar();
  return (
    <DatePickerInput
      label={label}
      {...calendar}
      valueFormat="D MMM YYYY"
      leftSection={<Calendar size={16} aria-hidden />}
      value={value}
      onChange={(date) => date && onChange(date)}
    />
  );
}
