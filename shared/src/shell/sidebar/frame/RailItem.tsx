/*
 * Wraps one icon button of the rail in a delayed tooltip and keeps the active one in view. It
 * holds no state of its own: the caller supplies the texts, the active flag and the action.
 */
import { useEffect, useRef, type ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import styles from './frame.module.css';
import { RAIL_TOOLTIP_DELAY_MS } from './sidebar-sizes';

interface RailItemProps {
  icon: ReactNode;
  /** Under the icon. */
  label?: string;
  /**
   * Also the spoken name, unless accessibilityLabel is given.
   */
  tooltip: string;
  accessibilityLabel?: string;
  /**
   * Marks the item as the current page and turns off its hover effect.
   */
  isActive?: boolean;
  onPress: () => void;
}

/** A button of the rail: an icon over its name. */
export function RailItem({
  icon,
  label,
  tooltip,
  accessibilityLabel = tooltip,
  isActive = false,
  onPress,
}: RailItemProps) {
  const item = useRef<HTMLDivElement>(null);
  // Low windows do not show all items.
  useEffect(() => {
    // 'nearest' scrolls no further than needed, and not at all if the item is in full view. The
    // optional call tolerates environments without scrollIntoView.
    if (isActive) item.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isActive]);
  return (
    <Tooltip content={tooltip} placement="right" delay={RAIL_TOOLTIP_DELAY_MS}>
      <GeneralPressable
        ref={item}
        accessibilityLabel={accessibilityLabel}
        hoverEnabled={!isActive}
        focusRing="inset"
        className={styles.railItem}
        webDomProps={{ 'aria-current': isActive ? 'page' : undefined }}
        onPress={onPress}
      >
        {icon}
        {label ? <span>{label}</span> : null}
      </GeneralPressable>
    </Tooltip>
  );
}
