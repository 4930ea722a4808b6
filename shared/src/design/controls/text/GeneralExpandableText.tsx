import { ChevronDown } from 'lucide-react';
import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { classes, flattenStyle, type StyleProp } from '../style';
import styles from './text.module.css';

/** Text truncated after a few lines, with a toggle if it does not fit. */
export function GeneralExpandableText({
  children,
  lines = 2,
  textStyle,
  expandLabel = '展开',
  collapseLabel = '收起',
  linkStyle,
  containerStyle,
}: {
  children?: ReactNode;
  lines?: number;
  textStyle?: StyleProp;
  expandLabel?: string;
  collapseLabel?: string;
  linkStyle?: StyleProp;
  containerStyle?: StyleProp;
}) {
  const text = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  const [overflows, setOverflows] = useState(false);
  useLayoutEffect(() => {
    const element = text.current;
    // Expanded text always fits, so the toggle must not be updated.
    if (!element || open) return;
    const measure = () => setOverflows(element.scrollHeight > element.clientHeight + 0.5);
    measure();
    if (typeof ResizeObserver === 'undefined') return;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [children, lines, open]);
  const label = open ? collapseLabel : expandLabel;
  return (
    <div style={flattenStyle(containerStyle)}>
      <div
        ref={text}
        className={open ? undefined : styles['clamped']}
        style={{ ...flattenStyle(textStyle), WebkitLineClamp: open ? undefined : lines }}
      >
        {children}
      </div>
      {overflows ? (
        <GeneralPressable
          className={styles['toggle']}
          hoverType="opacity"
          accessibilityLabel={label}
          webDomProps={{ 'aria-expanded': open }}
          onPress={() => setOpen(!open)}
        >
          <span style={flattenStyle(linkStyle)}>{label}</span>
          <ChevronDown size={12} className={classes(styles['arrow'], open && styles['up'])} aria-hidden />
        </GeneralPressable>
      ) : null}
    </div>
  );
}
