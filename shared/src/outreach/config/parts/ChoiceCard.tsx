import { Check, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { useFieldAttributes } from '@/design/controls/input';
import styles from './parts.module.css';

interface ChoiceCardProps {
  active: boolean;
  title: string;
  badge?: string;
  description: string;
  Icon: LucideIcon;
  /** Colour of icon and title. */
  tone?: 'brand' | 'yellow';
  /** Colour of the selected card. */
  chosenTone?: 'brand' | 'yellow';
  disabled?: boolean;
  onPress: () => void;
}

/** An option with a description. Use inside `ChoiceCards`. */
export const ChoiceCard = (props: ChoiceCardProps) => {
  const { active, title, description, Icon, tone = 'brand', chosenTone = 'brand', disabled = false } = props;
  return (
    <button
      type="button"
      role="radio"
      aria-checked={active}
      className={styles.card}
      data-tone={tone}
      data-chosen-tone={chosenTone}
      disabled={disabled}
      onClick={props.onPress}
    >
      <span className={styles.cardTitle}>
        <Icon size={18} aria-hidden />
        <span>
          {title}
          {props.badge ? <em>{props.badge}</em> : null}
        </span>
        <i>{active ? <Check size={10} strokeWidth={3} aria-hidden /> : null}</i>
      </span>
      <span className={styles.cardText}>{description}</span>
    </button>
  );
};

interface ChoiceCardsProps {
  /** By default the label of the surrounding form field. */
  label?: string;
  children: ReactNode;
}

/** A radio group of cards; side by side if the width allows. */
export function ChoiceCards({ label, children }: ChoiceCardsProps) {
  const { 'aria-labelledby': fieldLabelId } = useFieldAttributes(label);
  return (
    <ControlGroup
      role="radiogroup"
      label={label ?? ''}
      aria-labelledby={fieldLabelId}
      className={styles.cards}
    >
      {children}
    </ControlGroup>
  );
}
