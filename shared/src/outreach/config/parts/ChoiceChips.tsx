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
  /** Label for screen readers; defaults to the label of the surrounding form field. */
  label?: string;
  choices: readonly Choice<Value>[];
  chosen: readonly Value[];
  /** Called for selected chips too; the caller decides what changes. */
  onPress: (value: Value) => void;
  disabled?: boolean;
  /** Allows only one selected chip. */
  single?: boolean;
  /** 38 px high instead of 34. */
  tall?: boolean;
  /** Stretches the chips to fill the row. */
  fills?: boolean;
}

/** Selects one or several options, shown as chips. */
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
