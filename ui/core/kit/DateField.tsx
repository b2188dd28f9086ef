import '@mantine/dates/styles.css';
import { DatePickerInput } from '@mantine/dates';
import 'dayjs/locale/fr';
import { Calendar } from 'lucide-react';
import { useContentLanguage } from '../i18n/language';

interface DateFieldProps {
  label: string;
  /** "2026-12-20" */
  value: string;
  onChange: (date: string) => void;
}

/** A day. The browser's own calendar would open white at night, outside the window's filter. */
export function DateField({ label, value, onChange }: DateFieldProps) {
  const language = useContentLanguage();
  return (
    <DatePickerInput
      label={label}
      locale={language}
      valueFormat={language === 'fr' ? 'D MMM YYYY' : 'MMM D, YYYY'}
      leftSection={<Calendar size={16} aria-hidden />}
      popoverProps={{ zIndex: 3000 }}
      value={value}
      onChange={(date) => date && onChange(date)}
    />
  );
}
