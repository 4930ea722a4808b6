import { Check } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './interrupt-card.module.css';
import type { Answering } from './use-answering';

/** Checkbox that applies the answer to all such questions of this chat for the rest of the day. */
export const RememberRow = ({
  label,
  draft,
  change,
  isLocked,
}: Answering & { label?: string | undefined }) => (
  <GeneralPressable
    className={styles.remember}
    accessibilityRole="checkbox"
    disabled={isLocked}
    onPress={() => change({ remember: !draft.remember })}
    webDomProps={{ 'aria-checked': draft.remember }}
  >
    <span className={styles.box} aria-hidden>
      {draft.remember ? <Check size={12} strokeWidth={3} /> : null}
    </span>
    {label || '记住我的选项，本对话今日不再提醒'}
  </GeneralPressable>
);
