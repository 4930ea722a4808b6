/*
 * Renders a div whose background comes from linearGradient. The caller's style is flattened and
 * placed under the computed values, so a backgroundImage in it is replaced.
 */
import type { HTMLAttributes } from 'react';
import { flattenStyle, type StyleProp } from '../style';
import { linearGradient, type Point } from './linear-gradient';

/** A box with a gradient background between two points of its unit square. */
export function LinearGradient({
  colors,
  start,
  end,
  locations,
  style,
  ...rest
}: Omit<HTMLAttributes<HTMLDivElement>, 'style'> & {
  colors: readonly string[];
  start?: Point;
  end?: Point;
  locations?: readonly number[];
  style?: StyleProp;
}) {
  // A radius in this style forces overflow to hidden, which clips children to the rounded corners.
  const own = flattenStyle(style);
  return (
    <div
      {...rest}
      style={{
        ...own,
        backgroundImage: linearGradient(colors, start, end, locations),
        overflow: own?.borderRadius ? 'hidden' : own?.overflow,
      }}
    />
  );
}
