import type { CSSProperties, ReactNode } from 'react';
import type { PaletteKey } from '@/design/tokens';
import { flattenStyle, type StyleProp } from '../style';

const SIZES: Record<string, CSSProperties> = {
  '14': { fontSize: 14, fontWeight: 400, lineHeight: '20px' },
  '16': { fontSize: 16, fontWeight: 400, lineHeight: '24px' },
};

/** Text in a palette colour and one of two sizes. */
export function GeneralText({
  content,
  color = 'text_1',
  size,
  style,
}: {
  content?: ReactNode;
  color?: PaletteKey;
  size?: '14' | '16' | (string & {});
  style?: StyleProp;
}) {
  return (
    <span
      style={{
        color: `var(--c-${color.replaceAll('_', '-')})`,
        ...(size ? SIZES[size] : undefined),
        ...flattenStyle(style),
      }}
    >
      {content}
    </span>
  );
}
