import { KbIcon } from '../kit';
import type { KbStep } from './progress';
import styles from './stepper.module.css';

/** Shows the steps of a build in a row. */
export const KbStepper = ({ steps, label }: { steps: readonly KbStep[]; label?: string }) => (
  <ol className={styles.stepper} aria-label={label}>
    {steps.map(({ label: name, state }) => (
      <li key={name} data-state={state || undefined} aria-current={state === 'current' ? 'step' : undefined}>
        <span>{state === 'done' ? <KbIcon name="check" size={11} strokeWidth={2.4} /> : null}</span>
        {name}
      </li>
    ))}
  </ol>
);
