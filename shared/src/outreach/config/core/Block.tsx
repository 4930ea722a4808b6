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
  /** Generates the field's content; missing in read-only forms. */
  aiAction?: { label: string; busyLabel: string; isBusy: boolean; onPress: () => unknown } | null;
  error?: string | false;
  hint?: string;
  children: ReactNode;
}

/** A labelled part of the core fields, with an optional AI button, hint and error. */
export const Block = ({ field, label, required, tag, note, aiAction, error, hint, children }: BlockProps) => (
  <section className={styles.block} data-field={field} aria-label={label}>
    <header className={styles.head}>
      <h3>
        {label}
        {required ? <b aria-hidden> *</b> : null}
      </h3>
      {tag ? <em data-required={tag === '必填' || undefined}>{tag}</em> : null}
      {note ? <span className={styles.note}>{note}</span> : null}
      {aiAction ? (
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
    ) : hint ? (
      <p className={styles.hint}>{hint}</p>
    ) : null}
  </section>
);
