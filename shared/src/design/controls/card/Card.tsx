import { useContext, type HTMLAttributes } from 'react';
import { ThemeContext } from '@/design/theme/theme-context';
import { darkTheme } from '@/design/theme/theme-record';
import { createCardStyles, useSafeTheme } from '@/design/theme/themed-styles';
import { isNativeMobile } from '@/platform/platform';
import { flattenStyle, type StyleProp } from '../style';

/** The bordered panel of the legal pages. */
export function Card({
  style,
  ...rest
}: Omit<HTMLAttributes<HTMLDivElement>, 'style'> & { style?: StyleProp }) {
  const light = useSafeTheme().theme;
  const theme = useContext(ThemeContext)?.theme === 'dark' ? darkTheme : light;
  const inset = isNativeMobile() ? { padding: theme.spacing.md } : undefined;
  return <div {...rest} style={{ ...createCardStyles(theme).card, ...inset, ...flattenStyle(style) }} />;
}
