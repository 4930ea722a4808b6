import { ChevronLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { flattenStyle, type StyleProp } from '../style';
import { BlurViewWrapper } from './BlurViewWrapper';
import styles from './phone.module.css';

interface GeneralMobileHeaderProps {
  title?: string;
  titleNumberOfLines?: number;
  subtitle?: ReactNode;
  showBackButton?: boolean;
  onBackPress?: () => void;
  backIcon?: ReactNode;
  leftActions?: ReactNode;
  rightActions?: ReactNode;
  minHeight?: number;
  blur?: boolean;
  style?: StyleProp;
  titleStyle?: StyleProp;
  /** Replaces the title and both sides. */
  customContent?: ReactNode;
  zIndex?: number;
}

/** The page header of narrow layouts. Both sides have equal width, so that the title is centred. */
export function GeneralMobileHeader({
  title = '',
  titleNumberOfLines = 1,
  subtitle,
  showBackButton = true,
  onBackPress,
  backIcon = <ChevronLeft size={24} aria-hidden />,
  leftActions,
  rightActions,
  minHeight = 70,
  blur = true,
  style,
  titleStyle,
  customContent,
  zIndex = 20,
}: GeneralMobileHeaderProps) {
  const row = (
    <div className={styles['header']} style={{ minHeight }}>
      {customContent ?? (
        <>
          <div className={styles['side']}>
            {showBackButton ? (
              <GeneralPressable
                className={styles['back']}
                accessibilityLabel="返回"
                onPress={() => onBackPress?.()}
              >
                {backIcon}
              </GeneralPressable>
            ) : null}
            {leftActions}
          </div>
          <div className={styles['middle']}>
            <h1
              className={styles['title']}
              style={{ WebkitLineClamp: titleNumberOfLines, ...flattenStyle(titleStyle) }}
            >
              {title}
            </h1>
            {subtitle}
          </div>
          <div className={styles['side']}>{rightActions}</div>
        </>
      )}
    </div>
  );
  const frame = [{ position: 'relative', zIndex } as const, style];
  return blur ? (
    <BlurViewWrapper style={frame}>{row}</BlurViewWrapper>
  ) : (
    <div style={flattenStyle(frame)}>{row}</div>
  );
}
