import { CircleAlert, Send, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import styles from './confirm.module.css';

interface ConfirmFrameProps {
  title: string;
  width?: number;
  /** Lines below the title; empty ones are omitted. */
  lines?: readonly (string | null | undefined | false)[];
  busy?: boolean;
  busyText?: string;
  confirmText: string;
  onConfirm: () => void;
  /** Closes the dialog. */
  onCancel: () => void;
  /** The left button, which cancels by default. */
  secondaryText?: string;
  onSecondary?: () => void;
  children: ReactNode;
}

/** Frame of the dialogs that open before mails are approved or sent. Can neither be closed nor confirmed while busy. */
export function ConfirmFrame(props: ConfirmFrameProps) {
  const { title, width = 480, lines = [], busy = false, busyText, confirmText, onConfirm, onCancel } = props;
  const { secondaryText = '取消', onSecondary = onCancel, children } = props;
  const visibleLines = lines.filter(Boolean);
  return (
    <GeneralModal
      visible
      title={title}
      width={width}
      isBusy={busy}
      onClose={onCancel}
      description={
        visibleLines.length ? visibleLines.map((line) => <div key={String(line)}>{line}</div>) : undefined
      }
      formContent={<div className={styles.body}>{children}</div>}
      actions={
        <div className={styles.pair}>
          <Button disabled={busy} onClick={onSecondary}>
            {secondaryText}
          </Button>
          <Button tone="primary" disabled={busy} aria-busy={busy || undefined} onClick={onConfirm}>
            {busy ? <Spinner size={14} color="currentColor" /> : null}
            {busy ? busyText : confirmText}
          </Button>
        </div>
      }
    />
  );
}

/** Explains the effect of the action. */
export const InfoCard = ({
  title,
  Icon = Send,
  children,
}: {
  title: string;
  Icon?: LucideIcon;
  children?: ReactNode;
}) => (
  <section className={styles.info}>
    <h3>
      <Icon size={16} aria-hidden />
      {title}
    </h3>
    {children}
  </section>
);

/** Explains why, or gives a warning. */
export const ExplanationCard = ({ title, lines }: { title?: string; lines: readonly (string | false)[] }) => (
  <section className={styles.explanation}>
    <CircleAlert size={16} aria-hidden />
    <div>
      {title ? <h3>{title}</h3> : null}
      {lines.filter(Boolean).map((line) => (
        <p key={String(line)}>{line}</p>
      ))}
    </div>
  </section>
);

interface OptionBoxProps {
  title: string;
  /** Label for screen readers, if the title is unsuitable. */
  spokenTitle?: string;
  hint: string;
  checked: boolean;
  disabled: boolean;
  onToggle: () => void;
}
/** An option of the dialog. The whole box is clickable. */
export const OptionBox = ({
  title,
  spokenTitle = title,
  hint,
  checked,
  disabled,
  onToggle,
}: OptionBoxProps) => (
  // oxlint-disable-next-line jsx-a11y/label-has-associated-control -- the box in it is the control
  <label className={styles.option} data-checked={checked || undefined}>
    <Checkbox label={spokenTitle} hidesLabel checked={checked} disabled={disabled} onChange={onToggle} />
    <span>
      <b>{title}</b>
      <small>{hint}</small>
    </span>
  </label>
);
