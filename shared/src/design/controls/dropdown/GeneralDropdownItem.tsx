import { Check } from 'lucide-react';
import { memo, use, useCallback, useEffect, useRef, type ReactNode, type RefObject } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { LayoutCallback } from '../layout-event';
import { GeneralPressable, type PressEvent } from '../pressable';
import { classes } from '../style';
import styles from './dropdown.module.css';
import { DropdownRole } from './GeneralDropdownPanel';

interface GeneralDropdownItemProps {
  label: ReactNode;
  note?: ReactNode;
  leading?: ReactNode;
  description?: ReactNode;
  selected?: boolean;
  /** Highlighted by the keyboard. */
  active?: boolean;
  /** Shows a checkbox. */
  multiple?: boolean;
  disabled?: boolean;
  /** Shows a separator above the row. */
  hasSeparator?: boolean;
  onPress?: (event: PressEvent) => unknown;
  onLayout?: LayoutCallback | undefined;
  id?: string;
  /** The row's number and the total, for virtualized lists. */
  position?: number;
  total?: number;
}

/** A row of a dropdown. It never takes the focus; the keyboard handler of the list moves the highlight. */
export function GeneralDropdownItem({ onPress, onLayout, ...face }: GeneralDropdownItemProps) {
  const row = useRef<HTMLDivElement>(null);
  const latest = useLatest(onPress);
  // Runs after every render instead of on resize: a search moves rows without resizing them.
  useEffect(() => {
    if (!row.current || !onLayout) return;
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = row.current;
    onLayout({ nativeEvent: { layout: { x, y, width, height } } });
  });
  const press = useCallback((event: PressEvent) => latest.current?.(event), [latest]);
  return <Row {...face} row={row} onPress={press} />;
}

/** Memoized: the list renders again whenever the highlight moves, but only two rows change. */
const Row = memo(function Row({
  label,
  note,
  leading,
  description,
  selected = false,
  active = false,
  multiple = false,
  disabled = false,
  hasSeparator = false,
  onPress,
  id,
  position,
  total,
  row,
}: Omit<GeneralDropdownItemProps, 'onLayout'> & { row: RefObject<HTMLDivElement | null> }) {
  const menu = use(DropdownRole) === 'menu';
  const checks = menu ? (multiple ? 'menuitemcheckbox' : 'menuitem') : 'option';
  return (
    <GeneralPressable
      ref={row}
      accessibilityRole={checks}
      nativeID={id}
      focusable={false}
      disabled={disabled}
      // Stays readable, as the label may explain why it is disabled.
      disabledOpecity={0.6}
      onPress={onPress}
      className={classes(
        styles['item'],
        active && styles['active'],
        selected && styles['selected'],
        hasSeparator && styles['apart'],
      )}
      webDomProps={{
        'aria-selected': menu ? undefined : selected,
        'aria-checked': multiple ? selected : undefined,
        'aria-posinset': position,
        'aria-setsize': total,
      }}
    >
      {leading}
      {multiple ? (
        <span className={styles['box']} aria-hidden>
          {selected ? <Check size={12} strokeWidth={3} /> : null}
        </span>
      ) : null}
      <span className={styles['texts']}>
        <span className={styles['label']}>{label}</span>
        {description ? <span className={styles['description']}>{description}</span> : null}
      </span>
      {note ? <span className={styles['note']}>{note}</span> : null}
      {selected && !multiple ? <Check className={styles['check']} size={16} aria-hidden /> : null}
    </GeneralPressable>
  );
});
