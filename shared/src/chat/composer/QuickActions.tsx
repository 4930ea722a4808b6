import type { ReactNode } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { TOUR_STEPS } from '@/conversation/tour';
import { EMPTY_QUICK_ACTIONS, QUICK_ACTIONS } from './quick-actions';
import styles from './quick-actions.module.css';

interface Props {
  onPress: (label: string) => void;
}

/** Prompts for the next question in a chat; an agent's chat shows them from the start. */
export const QuickActionRow = ({ onPress }: Props) => (
  <ControlGroup className={styles.row} label="快捷提问">
    {QUICK_ACTIONS.map((label, index) => (
      <GeneralPressable key={label} className={styles.chip} onPress={() => onPress(label)}>
        {label}
        {index === 0 ? <sup aria-hidden>新</sup> : null}
      </GeneralPressable>
    ))}
  </ControlGroup>
);

/** Suggested first prompts in an empty chat. */
export function EmptyQuickActions({
  onPress,
  disabled,
  scrolls,
}: Props & { disabled: boolean; scrolls: boolean }): ReactNode {
  return (
    <div className={classes(styles.empty, scrolls && styles.scrolls)}>
      {EMPTY_QUICK_ACTIONS.map(({ label, color, Icon }, index) => (
        <GeneralPressable
          key={label}
          className={styles.pill}
          disabled={disabled}
          onPress={() => onPress(label)}
          webDomProps={index === 0 ? { 'data-tour': TOUR_STEPS.findCustomers } : undefined}
        >
          <Icon size={16} strokeWidth={2} color={color} aria-hidden />
          {label}
        </GeneralPressable>
      ))}
    </div>
  );
}
