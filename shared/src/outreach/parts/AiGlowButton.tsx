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
  /** Use `plain` next to other buttons. */
  variant?: 'glow' | 'plain';
}

/** A button for AI actions. */
export function AiGlowButton({
  label,
  onPress,
  disabled = false,
  disabledTooltip = '',
  variant = 'glow',
}: AiGlowButtonProps) {
  return (
    <Tooltip content={disabled && disabledTooltip} placement="top" delay={200}>
      <button
        type="button"
        className={classes(styles.button, styles[variant])}
        aria-disabled={disabled}
        onClick={() => {
          if (!disabled) onPress();
        }}
      >
        <SparkleGradient size={16} />
        <span>{label}</span>
      </button>
    </Tooltip>
  );
}
