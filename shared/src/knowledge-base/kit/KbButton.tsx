/*
 * Wraps the design system's `Button` with the variants, icon and loading state of the knowledge
 * base. The variant picks both the tone of the inner button and a class of the kit's own
 * stylesheet. While loading, the button is disabled and marked busy, and its label gives way to
 * `loadingLabel`.
 */
import type { CSSProperties, Ref } from 'react';
import { Button } from '@/design/controls/button';
import { classes } from '@/design/controls/style';
import { KB_ICON_SIZE, KbIcon, type KbIconName } from './KbIcon';
import styles from './kit.module.css';

export interface KbButtonProps {
  label?: string;
  icon?: KbIconName;
  iconSize?: number;
  iconPosition?: 'left' | 'right';
  variant?: 'primary' | 'secondary' | 'ghost';
  small?: boolean;
  disabled?: boolean;
  /** "muted" also removes the brand colour. */
  disabledLook?: 'soft' | 'muted';
  /**
   * Blocks presses as `disabled` does, so a running action can't be started twice from this
   * button.
   */
  loading?: boolean;
  loadingLabel?: string;
  onPress?: () => unknown;
  testID?: string;
  /**
   * Needed when there is only an icon, because `KbIcon` is hidden from screen readers.
   */
  accessibilityLabel?: string;
  style?: CSSProperties;
  ref?: Ref<HTMLButtonElement> | undefined;
}
/**
 * Maps the variants to the tone names of the design system's button.
 */
const TONES = { primary: 'primary', secondary: 'plain', ghost: 'quiet' } as const;

export function KbButton({
  label,
  icon,
  iconSize = KB_ICON_SIZE.sm,
  iconPosition = 'left',
  variant = 'secondary',
  small = false,
  disabled = false,
  disabledLook = 'soft',
  loading = false,
  loadingLabel = '处理中…',
  onPress,
  testID,
  accessibilityLabel,
  style,
  ref,
}: KbButtonProps) {
  return (
    <Button
      ref={ref}
      tone={TONES[variant]}
      size={small ? 'small' : 'medium'}
      className={classes(styles['button'], styles[variant], iconPosition === 'right' && styles['iconRight'])}
      disabled={disabled || loading}
      data-small={small || undefined}
      data-muted={disabledLook === 'muted' || undefined}
      data-testid={testID}
      aria-label={accessibilityLabel}
      aria-busy={loading || undefined}
      style={style}
      onClick={() => void onPress?.()}
    >
      {icon ? <KbIcon name={icon} size={iconSize} /> : null}
      {loading ? loadingLabel : label}
    </Button>
  );
}
