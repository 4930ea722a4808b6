import { classes } from '@/design/controls/style';
import { Tooltip } from '@/design/controls/tooltip';
import { SparkleGradient } from '@/design/icons';
import styles from './ai-glow-button.module.css';

interface AiGlowButtonProps {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  /** Why it is disabled. */
  disabledTooltip?: string;
  iconOnly?: boolean;
  /** Use `plain` next to other buttons. */
  variant?: 'glow' | 'plain';
}

/** A button for AI actions. */
export function AiGlowButton({
  label,
  onPress,
  disabled = false,
  disabledTooltip = '',
  iconOnly = false,
  variant = 'glow',
}: AiGlowButtonProps) {
  const tip = (disabled && disabledTooltip.trim()) || (iconOnly && label);
  return (
    <Tooltip content={tip} placement={iconOnly ? 'bottom' : 'top'} delay={iconOnly ? 300 : 200}>
      <button
        type="button"
        className={classes(styles.button, styles[variant], iconOnly && styles.icon)}
        aria-label={label}
        aria-disabled={disabled}
        onClick={() => {
          if (!disabled) onPress();
        }}
      >
        <SparkleGradient size={16} />
        {iconOnly ? null : <span>{label}</span>}
      </button>
    </Tooltip>
  );
}
