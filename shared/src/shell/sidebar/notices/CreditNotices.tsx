import { useState } from 'react';
import { selectSidebarNotifyMessages } from '@/credit/notify-messages';
import { useCreditContext, useCreditStore } from '@/credit/store';
import type { NotifyMessage } from '@/credit/types';
import { GeneralPressable } from '@/design/controls/pressable';
import { showGlobalToast } from '@/design/theme';
import { POINTS_NOTICES } from './credit-notices';
import styles from './notices.module.css';
import { PointsCard } from './PointsCard';

/** Longer than the closing animation, so that the list changes only after the card has disappeared. */
const CREDIT_NOTIFY_EXIT_MS = 320;

/** Notices about points received: a card for each, and a button that clears all. */
export function CreditNotices() {
  const credit = useCreditStore();
  const messages = useCreditContext((state) => state.notifyMessages);
  const shown = selectSidebarNotifyMessages(messages);
  if (shown.length === 0) return null;
  const clearAll = async () => {
    const { notifyMessages, readNotifyMessage } = credit.getState();
    // Notices that the service failed to delete stay, as they would reappear anyway.
    const results = await Promise.all(notifyMessages.map(({ id }) => readNotifyMessage(id)));
    if (results.includes(false)) showGlobalToast('部分通知未能清除，请稍后重试', 'error');
  };
  return (
    <div className={styles.points}>
      {shown.map((message) => (
        <CreditSidebarNotifyRow key={message.id} message={message} />
      ))}
      <GeneralPressable className={styles.clearAll} hoverType="shadow" onPress={clearAll}>
        清除全部通知
      </GeneralPressable>
    </div>
  );
}

function CreditSidebarNotifyRow({ message: { id, type } }: { message: NotifyMessage }) {
  const remove = useCreditContext((state) => state.readNotifyMessage);
  const [exiting, setExiting] = useState(false);
  const text = POINTS_NOTICES[type];
  if (!text) return null;
  const close = () => {
    if (exiting) return;
    setExiting(true);
    // Not cancelled on unmount, as the user has already closed this notice.
    setTimeout(() => {
      // Shows the notice again if the service failed to delete it.
      void remove(id).then(() => setExiting(false));
    }, CREDIT_NOTIFY_EXIT_MS);
  };
  return (
    <div className={styles.row} data-closing={exiting || undefined} inert={exiting}>
      <div>
        <PointsCard {...text} onClose={close} />
      </div>
    </div>
  );
}
