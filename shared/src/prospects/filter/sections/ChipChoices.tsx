import { ControlGroup } from '@/design/controls/group';
import { FilterChip } from './FilterChip';
import styles from './sections.module.css';
import { toggleItem } from '@/platform/toggle-item';

interface ChipChoice<Value> {
  value: Value;
  label: string;
  colorBar?: string | null | undefined;
}

interface ChipChoicesProps<Value> {
  /** Label for screen readers. */
  label: string;
  choices: readonly ChipChoice<Value>[];
  chosen: readonly Value[];
  onChange: (chosen: Value[]) => void;
  /** Shown if there is nothing to choose. */
  noOptions?: string | undefined;
}

/** A multiple choice in which all options are visible. */
export const ChipChoices = <Value extends string | number>(props: ChipChoicesProps<Value>) =>
  props.choices.length ? (
    <ControlGroup role="group" label={props.label} className={styles.chips}>
      {props.choices.map(({ value, label, colorBar }) => (
        <FilterChip
          key={value}
          label={label}
          colorBar={colorBar}
          selected={props.chosen.includes(value)}
          onPress={() => props.onChange(toggleItem(props.chosen, value))}
        />
      ))}
    </ControlGroup>
  ) : (
    <span className={styles.none}>{props.noOptions}</span>
  );
