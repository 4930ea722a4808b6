import { Check } from 'lucide-react';
import { memo, use, useCallback, useEffect, useRef, type ReactNode, type RefObject } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { LayoutCallback } from '../layout-event';
import { GeneralPressable, type PressEvent } from '../pressable';
import { classes } from '../style';
import styles from './dropdown.module.css';
import { DropdownRole } from './GeneralDropdownPanel';

export interface GeneralDropdownItemProps {
  label: ReactNode;
  note?: ReactNode;
  leading?: ReactNode;
  description?: ReactNode;
  selected?: boolean;
  /** Highlighted by the keyboard. */
  active?: boolean;
  /** Draws a check box. */
  multiple?: boolean;
  disabled?: boolean;
  /** Below a line. */
  apart?: boolean;
  onPress?: (event: PressEvent) => unknown;
  onLayout?: LayoutCallback | undefined;
  id?: string;
  /** The row's number and how many there are, for lists of which only a part is in the page. */
  position?: number;
  total?: number;
}

/** One row of a list. It never takes the focus: the list's keyboard moves the highlight. */
export function GeneralDropdownItem({ onPress, onLayout, ...face }: GeneralDropdownItemProps) {
  const row = useRef<HTMLDivElement>(null);
  const latest = useLatest(onPress);
  // After every drawing, not on a change of size: a search moves rows that keep theirs.
  useEffect(() => {
    if (!row.current || !onLayout) return;
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = row.current;
    onLayout({ nativeEvent: { layout: { x, y, width, height } } });
  });
  const press = useCallback((event: PressEvent) => latest.current?.(event), [latest]);
  return <Row {...face} row={row} onPress={press} />;
}

/** Lists are drawn anew with every move of the highlight; of hundreds of rows only two then change. */
const Row = memo(function Row({
  label,
  note,
  leading,
  description,
  selected = false,
  active = false,
  multiple = false,
  disabled = false,
  apart = false,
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
      // Still to be read: its label may say why.
      disabledOpecity={0.6}
      onPress={onPress}
      className={classes(
        styles['item'],
        active && styles['active'],
        selected && styles['selected'],
        apart && styles['apart'],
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
