import { Contact, FileSearch, X } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { showGlobalToast } from '@/design/theme';
import { navigationContext } from '@/navigation/navigation-context';
import { resetPolicy, updateLocalPolicy } from './charging-policy';
import type { Policy, PolicyKind } from './policy';
import styles from './policy-chips.module.css';

const KINDS = {
  contacts: {
    label: '关键联系人',
    Icon: Contact,
    failure: '重置联系人自动审批偏好失败，请重试',
  },
  background_check: {
    label: '背调',
    Icon: FileSearch,
    failure: '重置背调自动确认开关失败，请重试',
  },
} as const;
const CHOICES = {
  approve: { label: '自动扣费', closeLabel: '自动扣费' },
  reject: { label: '保持关闭', closeLabel: '自动保持关闭' },
} as const;

/**
 * The policies of the open chat: charges that the user has approved or rejected for the rest of the day. The button of
 * each chip resets it, so that the user is asked again.
 */
export function PolicyChips({ policies }: { policies: readonly Policy[] }) {
  const navigationStore = navigationContext.useStoreApi();
  /** The kinds whose reset request is pending; each chip is disabled independently. */
  const [pendingResets, setPendingResets] = useState<readonly PolicyKind[]>([]);
  async function reset(kind: PolicyKind): Promise<void> {
    const { selectedConversationId: chatId } = navigationStore.getState();
    setPendingResets((current) => [...current, kind]);
    const response = await resetPolicy(chatId, kind);
    setPendingResets((current) => current.filter((other) => other !== kind));
    if (response.error !== undefined) showGlobalToast(KINDS[kind].failure, 'error');
    else updateLocalPolicy(navigationStore, chatId, kind, response.data?.data ?? {});
  }
  return (
    <ul className={styles.chips}>
      {policies.map(({ kind, choice }) => {
        const { Icon, label: name } = KINDS[kind];
        const { label, closeLabel } = CHOICES[choice];
        return (
          <li key={kind + choice} data-choice={choice}>
            <Icon size={14} aria-hidden />
            <span>
              {name}
              <small> · {label}</small>
            </span>
            <GeneralPressable
              className={styles.close}
              disabled={pendingResets.includes(kind)}
              accessibilityLabel={`关闭${name}${closeLabel}，下次继续弹窗确认`}
              onPress={() => reset(kind)}
            >
              <X size={10} strokeWidth={2.5} aria-hidden />
            </GeneralPressable>
          </li>
        );
      })}
    </ul>
  );
}
