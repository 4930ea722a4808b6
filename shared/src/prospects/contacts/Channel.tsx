import { Copy, type LucideIcon } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { PointsCoin } from '@/design/icons-product';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import styles from './contacts.module.css';

/** A contact channel: its icon, its value and an action. */
export const Channel = ({
  Icon,
  action,
  children,
}: {
  Icon: ComponentType<{ size: number }>;
  action?: ReactNode;
  children: ReactNode;
}) => (
  <div className={styles.channel}>
    <span className={styles.tile} aria-hidden>
      <Icon size={16} />
    </span>
    <div className={styles.channelValue}>{children}</div>
    {action}
  </div>
);

interface ChannelButtonProps {
  Icon: LucideIcon;
  label: string;
  /** In points. */
  price?: number;
  disabled?: boolean;
  isBusy: boolean;
  /** By default only the spinner is visible while busy. */
  busyLabel?: string;
  onClick: () => Promise<void>;
}

export const ChannelButton = ({
  Icon,
  label,
  price,
  disabled,
  isBusy,
  busyLabel,
  onClick,
}: ChannelButtonProps) => (
  <Button
    size="small"
    className={styles.action}
    disabled={disabled || isBusy}
    aria-label={isBusy ? label : undefined}
    aria-busy={isBusy}
    onClick={() => void onClick()}
  >
    {isBusy ? (
      <>
        <Spinner size={14} />
        {busyLabel}
      </>
    ) : (
      <>
        <Icon size={14} aria-hidden />
        {label}
        {price ? (
          <span className={styles.price}>
            <PointsCoin size={14} />
            {price}
          </span>
        ) : null}
      </>
    )}
  </Button>
);

export function CopyButton({
  text,
  label,
  successText,
}: {
  text: string;
  label: string;
  successText: string;
}) {
  const toast = useToast();
  const copy = async () => {
    if (await copyTextCrossPlatform(text)) toast.success(successText);
  };
  return (
    <button
      type="button"
      className={styles.icon}
      aria-label={label}
      title={label}
      onClick={() => void copy()}
    >
      <Copy size={13} aria-hidden />
    </button>
  );
}
