import type { LucideIcon } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import { useFieldAttributes } from '@/design/controls/input';
import { classes } from '@/design/controls/style';
import styles from './parts.module.css';

export interface Choice<Value> {
  value: Value;
  label: string;
  Icon?: LucideIcon;
}

interface ChoiceChipsProps<Value> {
  /** What is chosen here, for screen readers; within a form field it is the field's label. */
  label?: string;
  choices: readonly Choice<Value>[];
  chosen: readonly Value[];
  /** What a press means is the owner's: also that of a chosen one. */
  onPress: (value: Value) => void;
  disabled?: boolean;
  /** One of them, not several. */
  single?: boolean;
  /** 38 high in place of 34. */
  tall?: boolean;
  /** They share the width of their row. */
  fills?: boolean;
}

/** A few choices, all in view; chosen ones are filled. */
export function ChoiceChips<Value extends string | number>(props: ChoiceChipsProps<Value>) {
  const { label, choices, chosen, onPress, disabled = false, single = false } = props;
  const { 'aria-labelledby': labelledBy } = useFieldAttributes(label);
  return (
    <ControlGroup
      role={single ? 'radiogroup' : 'group'}
      label={label ?? ''}
      aria-labelledby={labelledBy}
      className={classes(styles.chips, props.tall && styles.tall, props.fills && styles.fills)}
    >
      {choices.map(({ value, label: name, Icon }) => {
        const isChosen = chosen.includes(value);
        return (
          <button
            key={value}
            type="button"
            className={styles.chip}
            {...(single ? { role: 'radio', 'aria-checked': isChosen } : { 'aria-pressed': isChosen })}
            disabled={disabled}
            onClick={() => onPress(value)}
          >
            {Icon ? <Icon size={15} aria-hidden /> : null}
            <span>{name}</span>
          </button>
        );
      })}
    </ControlGroup>
  );
}
