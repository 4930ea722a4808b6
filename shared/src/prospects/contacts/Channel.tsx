import { Copy, type LucideIcon } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { PointsCoin } from '@/design/icons-product';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import styles from './contacts.module.css';

/** One way to reach somebody: its sign, what is known, what can be done about it. */
export const Channel = ({
  Icon,
  deed,
  children,
}: {
  Icon: ComponentType<{ size: number }>;
  deed?: ReactNode;
  children: ReactNode;
}) => (
  <div className={styles.channel}>
    <span className={styles.tile} aria-hidden>
      <Icon size={16} />
    </span>
    <div className={styles.known}>{children}</div>
    {deed}
  </div>
);

interface DeedButtonProps {
  Icon: LucideIcon;
  label: string;
  /** In points. */
  price?: number;
  disabled?: boolean;
  isBusy: boolean;
  /** Without it only a spinner shows meanwhile. */
  busyLabel?: string;
  onClick: () => Promise<void>;
}

export const DeedButton = ({ Icon, label, price, disabled, isBusy, busyLabel, onClick }: DeedButtonProps) => (
  <Button
    size="small"
    className={styles.deed}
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

export function CopyButton({ text, label, news }: { text: string; label: string; news: string }) {
  const toast = useToast();
  const copy = async () => {
    if (await copyTextCrossPlatform(text)) toast.success(news);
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
