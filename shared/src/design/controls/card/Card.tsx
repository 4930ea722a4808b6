import type { HTMLAttributes } from 'react';
import { createCardStyles, useSafeTheme } from '@/design/theme/themed-styles';
import { isNativeMobile } from '@/platform/platform';
import { flattenStyle, type StyleProp } from '../style';

/** The bordered panel of the legal pages. */
export function Card({
  style,
  ...further
}: Omit<HTMLAttributes<HTMLDivElement>, 'style'> & { style?: StyleProp }) {
  const { theme } = useSafeTheme();
  const inset = isNativeMobile() ? { padding: theme.spacing.md } : undefined;
  return <div {...further} style={{ ...createCardStyles(theme).card, ...inset, ...flattenStyle(style) }} />;
}
