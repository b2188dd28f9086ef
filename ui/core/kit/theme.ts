import {
  type CSSVariablesResolver,
  createTheme,
  type MantineColorsTuple,
  mergeThemeOverrides,
} from '@mantine/core';
import type { FormEvent, PointerEvent, SyntheticEvent, TouchEvent } from 'react';

/** Our colour token for each of Mantine's colour names. */
const signals = { blue: 'accent', yellow: 'chosen', green: 'good', orange: 'warn', red: 'danger' };

/** Mantine's variants of a colour, with the suffix of our token for each. */
const variantSuffixes = {
  text: '',
  outline: '',
  'light-color': '',
  light: '-tint',
  'light-hover': '-tint',
  'outline-hover': '-tint',
  filled: '-fill',
  'filled-hover': '-fill',
};

/** Our token for each of Mantine's colour variables. */
const tokens: Record<string, string> = {
  body: 'panel',
  text: 'text',
  bright: 'text',
  dimmed: 'soft',
  placeholder: 'soft',
  anchor: 'accent',
  error: 'danger',
  default: 'raised',
  'default-hover': 'hover',
  'default-color': 'text',
  'default-border': 'edge',
  disabled: 'panel',
  'disabled-color': 'soft',
  'disabled-border': 'line',
  'gray-text': 'text',
  'gray-light-color': 'text',
  'gray-light': 'raised',
  'gray-light-hover': 'hover',
};
for (const [name, token] of Object.entries(signals)) {
  for (const [variant, suffix] of Object.entries(variantSuffixes))
    tokens[`${name}-${variant}`] = token + suffix;
}

/**
 * Mantine's colour variables, set to our tokens. An element with the class `face` changes the tokens, so it must also
 * set these variables again, as its style.
 */
export const mantineColors: Record<string, string> = Object.fromEntries(
  Object.entries(tokens).map(([name, token]) => [`--mantine-color-${name}`, `var(--${token})`]),
);

/** Passes `mantineColors` to Mantine's provider, the same for its light and dark scheme: the tokens change with the theme. */
export const variables: CSSVariablesResolver = () => ({
  variables: {},
  light: mantineColors,
  dark: mantineColors,
});

/** Mantine's ten shades of a colour, from a list of tokens. */
const shades = (tokenList: string) =>
  tokenList.split(' ').map((token) => `var(--${token})`) as unknown as MantineColorsTuple;

/** The z-index of lists and calendars that a field opens. */
export const CHOICES = 'var(--layer-choices)';

const isOnThumb = ({ target }: SyntheticEvent) =>
  target instanceof Element && target.closest('[role=slider]') !== null;

/**
 * Lets touch move a slider only by its thumb: otherwise a finger that scrolls the panel would change the sliders that it
 * passes.
 */
const movedByThumbOnly = {
  onTouchStartCapture: (event: TouchEvent) => isOnThumb(event) || event.stopPropagation(),
  // Prevents the mouse events that browsers emulate after a tap.
  onPointerDownCapture: (event: PointerEvent) =>
    event.pointerType === 'mouse' || isOnThumb(event) || event.preventDefault(),
};

export const theme = createTheme({
  scale: 1.6, // the root's text size is 62.5 %
  fontFamily: "B612, 'Noto Sans', system-ui, sans-serif",
  fontFamilyMonospace: "'B612 Mono', ui-monospace, monospace",
  fontSizes: { xs: '11px', sm: '12px', md: '13px', lg: '16px', xl: '20px' },
  fontWeights: { regular: '400', medium: '400', bold: '700' },
  spacing: { xs: '4px', sm: '8px', md: '12px', lg: '16px', xl: '24px' },
  radius: { xs: '2px', sm: '3px', md: '6px', lg: '6px', xl: '999px' },
  defaultRadius: 'sm',
  shadows: { xs: 'none', sm: 'none', md: 'var(--float)', lg: 'var(--float)', xl: 'var(--float)' },
  colors: {
    ...Object.fromEntries(
      Object.entries(signals).map(([name, token]) => [name, shades(`${token} `.repeat(10).trim())]),
    ),
    dark: shades('text text soft soft edge hover raised panel sea sea'),
    gray: shades('raised raised hover line edge soft soft text text text'),
  },
  respectReducedMotion: true,
  components: {
    Button: { defaultProps: { variant: 'default' } },
    ActionIcon: { defaultProps: { size: 32, variant: 'subtle', color: 'gray' } },
    Modal: {
      defaultProps: {
        zIndex: 'var(--layer-dialogs)',
        lockScroll: false, // the page doesn't scroll, but alarm panels above a dialog must
        centered: true,
        overlayProps: { color: 'var(--sea)', backgroundOpacity: 0.55 },
      },
    },
    Popover: { defaultProps: { zIndex: CHOICES } },
    Menu: { defaultProps: { zIndex: CHOICES }, styles: { item: { minHeight: 36 } } },
    Input: { vars: () => ({ wrapper: { '--input-bd-focus': 'var(--accent)' } }) },
    InputWrapper: {
      vars: () => ({
        label: {},
        description: { '--input-description-size': '12px' },
        error: { '--input-error-size': '12px' },
      }),
    },
    Progress: { styles: { root: { background: 'var(--line)' } } }, // an empty bar must not look full
    Slider: {
      defaultProps: { size: 4, thumbSize: 22, radius: 'xl', ...movedByThumbOnly },
      styles: {
        root: { touchAction: 'pan-x pan-y' },
        thumb: { background: 'var(--text)', borderColor: 'var(--panel)' },
      },
    },
  },
});

/**
 * Props of a number field with the given decimal separator. Converts the other separator in text that is inserted as a whole,
 * by a keyboard's suggestion or by dragging: the field would drop it and read "1,8" as 18.
 */
const acceptingBothSeparators = (decimalSeparator: '.' | ',') => ({
  decimalSeparator,
  maxLength: 20, // formatting a pasted book would block the page for half a minute
  onChangeCapture({ target }: FormEvent<HTMLInputElement>) {
    const field = target as HTMLInputElement;
    const [separator, ...others] = field.value.matchAll(/[.,]/g);
    if (!separator || others.length > 0 || separator[0] === decimalSeparator) return;
    field.setRangeText(decimalSeparator, separator.index, separator.index + 1, 'preserve');
  },
});

/** The theme for each language. Number fields show its decimal separator and accept both. */
export const themes = {
  en: mergeThemeOverrides(theme, {
    components: { NumberInput: { defaultProps: acceptingBothSeparators('.') } },
  }),
  fr: mergeThemeOverrides(theme, {
    components: { NumberInput: { defaultProps: acceptingBothSeparators(',') } },
  }),
};
