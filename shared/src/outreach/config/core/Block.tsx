import { Sparkles } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './core.module.css';

interface BlockProps {
  /** The field's path; used to scroll to it after a failed validation. */
  field?: string;
  label: string;
  required?: boolean;
  tag?: string;
  note?: string;
  /** Generates the field's content. */
  aiAction?: { label: string; busyLabel: string; isBusy: boolean; onPress: () => unknown };
  /** Hides the hint, the AI button and the mark of required fields. */
  readOnly?: boolean;
  error?: string | false;
  hint?: string;
  children: ReactNode;
}

/** A labelled part of the core fields, with an optional AI button, hint and error. */
export const Block = ({ field, label, tag, note, aiAction, error, hint, children, ...props }: BlockProps) => (
  <section className={styles.block} data-field={field} aria-label={label}>
    <header className={styles.head}>
      <h3>
        {label}
        {props.required && !props.readOnly ? <b aria-hidden> *</b> : null}
      </h3>
      {tag ? <em data-required={tag === '必填' || undefined}>{tag}</em> : null}
      {note ? <span className={styles.note}>{note}</span> : null}
      {aiAction && !props.readOnly ? (
        <Button
          tone="quiet"
          size="small"
          className={styles.aiAction}
          disabled={aiAction.isBusy}
          onClick={() => void aiAction.onPress()}
        >
          {aiAction.isBusy ? <Spinner size={14} /> : <Sparkles size={14} aria-hidden />}
          {aiAction.isBusy ? aiAction.busyLabel : aiAction.label}
        </Button>
      ) : null}
    </header>
    {children}
    {error ? (
      <p className={styles.error} role="alert">
        {error}
      </p>
    ) : hint && !props.readOnly ? (
      <p className={styles.hint}>{hint}</p>
    ) : null}
  </section>
);
