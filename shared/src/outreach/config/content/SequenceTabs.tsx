import { Plus, X } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag } from '@/design/theme';
import { emailStepShortTabLabel, emailStepTabLabel } from '../parts/step-labels';
import { StepTabs, type StepTabsProps } from '../parts/StepTabs';
import styles from './content.module.css';

const TAB_WIDTH = 168;
const TAB_GAP = 8;
const ADD_BUTTON_WIDTH = 44;
const SPARE_WIDTH = 48;
const MIN_WIDTH_FOR_TABS = 640;

/** Shows the mails as tabs if all fit, else as a scrollable row of chips. */
export function SequenceTabs(props: StepTabsProps) {
  const { count, onAdd } = props;
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => setWidth(box.current?.offsetWidth ?? 0), []);
  useOnLayout(box, ({ nativeEvent: { layout } }) => {
    if (layout.width > 0) setWidth(Math.round(layout.width));
  });
  const isNarrowWindow = useScreenFlag(
    (screen) => screen.isMobile || screen.isMobileWeb || screen.width < 720,
  );
  const requiredWidth =
    count * TAB_WIDTH + (count - 1) * TAB_GAP + (onAdd ? ADD_BUTTON_WIDTH : 0) + SPARE_WIDTH;
  const isCompact = isNarrowWindow || (width > 0 && width < Math.max(MIN_WIDTH_FOR_TABS, requiredWidth));
  return <div ref={box}>{isCompact ? <StepChips {...props} /> : <StepTabs {...props} />}</div>;
}

function StepChips({ count, active, onSelect, onRemove, onAdd }: StepTabsProps) {
  const strip = useRef<HTMLDivElement>(null);
  const isLast = active === count - 1;
  // A new mail is added at the end, which may be out of view.
  useEffect(() => {
    const element = strip.current;
    if (isLast && count > 1) element?.scrollTo?.({ left: element.scrollWidth, behavior: 'smooth' });
  }, [isLast, count]);
  return (
    <div ref={strip} className={styles.strip}>
      <ControlGroup role="tablist" label="邮件" className={styles.chips}>
        {Array.from({ length: count }, (_, index) => (
          <div key={emailStepTabLabel(index)} role="presentation" className={styles.chip}>
            <button
              type="button"
              role="tab"
              aria-selected={index === active}
              aria-label={emailStepTabLabel(index)}
              onClick={() => onSelect(index)}
            >
              {index === 0 ? <i aria-hidden>*</i> : null}
              {emailStepShortTabLabel(index)}
            </button>
            {onRemove && index > 0 && index === active ? (
              <button type="button" aria-label="删除本封邮件" onClick={() => onRemove(index)}>
                <X size={14} aria-hidden />
              </button>
            ) : null}
          </div>
        ))}
        {onAdd ? (
          <button type="button" className={styles.addChip} aria-label="添加邮件步骤" onClick={onAdd}>
            <Plus size={16} aria-hidden />
          </button>
        ) : null}
      </ControlGroup>
    </div>
  );
}
