import 'dayjs/locale/fr';
import { useContentLanguage } from '../i18n/language';
import { useText } from '../i18n/texts';
import { calendar as texts } from './kitTexts';
import { CHOICES } from './theme';

/** Props for every field that opens a calendar. Weekends aren't marked, because red is for warnings. */
export function useCalendar() {
  const t = useText();
  return {
    locale: useContentLanguage(),
    weekendDays: [],
    popoverProps: { zIndex: CHOICES },
    ariaLabels: {
      previousMonth: t(texts.previousMonth),
      nextMonth: t(texts.nextMonth),
      monthLevelControl: t(texts.chooseMonth),
      previousYear: t(texts.previousYear),
      nextYear: t(texts.nextYear),
      yearLevelControl: t(texts.chooseYear),
    },
  };
}
