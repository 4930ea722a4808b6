import { Copy } from 'lucide-react';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import styles from './mail-marks.module.css';

/** An email address that is copied by a click. */
export function OutreachEmailAddressPill({ email }: { email: string | null | undefined }) {
  const toast = useToast();
  const address = email?.trim();
  if (!address) return null;
  const copy = async () => {
    if (await copyTextCrossPlatform(address)) toast.success('已复制邮箱');
    else toast.error('复制失败，请手动复制');
  };
  return (
    <button
      type="button"
      className={styles.address}
      aria-label={`复制邮箱 ${address}`}
      title={address}
      onClick={(event) => {
        // Prevents the click from opening the surrounding row.
        event.stopPropagation();
        void copy();
      }}
    >
      <span>{address}</span>
      <Copy size={12} aria-hidden />
    </button>
  );
}
