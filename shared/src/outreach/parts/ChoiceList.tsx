import { Check } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import styles from './choice-list.module.css';

interface ChoiceListProps<Value extends string> {
  label: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChoose: (value: Value) => void;
}

/** A radio list for popovers. */
export const ChoiceList = <Value extends string>(props: ChoiceListProps<Value>) => (
  <ControlGroup role="radiogroup" label={props.label} className={styles.list}>
    {props.options.map(({ value, label }) => (
      <button
        key={value}
        type="button"
        role="radio"
        aria-checked={value === props.value}
        onClick={() => props.onChoose(value)}
      >
        <span>{label}</span>
        {value === props.value ? <Check size={15} aria-hidden /> : null}
      </button>
    ))}
  </ControlGroup>
);
