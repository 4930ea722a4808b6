import { Spinner } from '../loading/Spinner';
import { GeneralPressable } from '../pressable/GeneralPressable';
import styles from './step-button.module.css';

interface NextStepButtonProps {
  onPress?: (() => unknown) | undefined;
  disabled?: boolean | undefined;
  text?: string;
  textSize?: number;
  textWeight?: string;
  loading?: boolean | undefined;
  loadingText?: string | undefined;
  backgroundColor?: string;
  borderColor?: string | undefined;
  textColor?: string;
  /** Fills the remaining width of its row. */
  flex?: boolean;
  borderRadius?: number;
  paddingVertical?: number;
  paddingHorizontal?: number | null;
  numberOfLines?: number | undefined;
  testID?: string;
}

/** The submit button of forms and dialogs; disabled while `loading`. */
export function NextStepButton({
  onPress,
  disabled = false,
  text = '下一步',
  textSize = 16,
  textWeight = '500',
  loading = false,
  loadingText = '发送中...',
  backgroundColor = 'var(--c-brand-1)',
  borderColor,
  textColor = '#fff',
  flex = false,
  borderRadius = 16,
  paddingVertical = 16,
  paddingHorizontal = 16,
  numberOfLines,
  testID,
}: NextStepButtonProps) {
  return (
    <GeneralPressable
      className={styles['button']}
      hoverType="opacity"
      disabledOpecity={0.3}
      disabled={disabled || loading}
      onPress={() => onPress?.()}
      testID={testID}
      webDomProps={{ 'aria-busy': loading || undefined }}
      style={{
        flex: flex ? 1 : undefined,
        // The padding includes the border, so that buttons with and without one have the same height.
        padding: borderColor
          ? `${Math.max(paddingVertical - 1, 0)}px ${Math.max((paddingHorizontal ?? 0) - 1, 0)}px`
          : `${paddingVertical}px ${paddingHorizontal ?? 0}px`,
        border: borderColor ? `1px solid ${borderColor}` : undefined,
        borderRadius,
        background: backgroundColor,
        color: textColor,
        fontSize: textSize,
        fontWeight: textWeight,
        lineHeight: textSize === 16 ? '20px' : undefined,
      }}
    >
      {loading ? (
        <>
          <Spinner size={16} color="currentColor" />
          {loadingText}
        </>
      ) : (
        <span
          className={numberOfLines ? styles['clamped'] : undefined}
          style={{ WebkitLineClamp: numberOfLines }}
        >
          {text}
        </span>
      )}
    </GeneralPressable>
  );
}
