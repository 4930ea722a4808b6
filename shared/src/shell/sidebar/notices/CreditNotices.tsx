import { useState } from 'react';
import { selectSidebarNotifyMessages } from '@/credit/notify-messages';
import { useCreditContext, useCreditStore } from '@/credit/store';
import type { NotifyMessage } from '@/credit/types';
import { GeneralPressable } from '@/design/controls/pressable';
import { showGlobalToast } from '@/design/theme';
import { POINTS_NOTICES } from './credit-notices';
import styles from './notices.module.css';
import { PointsCard } from './PointsCard';

/** Outlasts the closing movement, so that the list changes when nothing is to be seen of the card any more. */
const CREDIT_NOTIFY_EXIT_MS = 320;

/** Points that the user has been given: a card for each, and one button for all. */
export function CreditNotices() {
  const credit = useCreditStore();
  const messages = useCreditContext((state) => state.notifyMessages);
  const shown = selectSidebarNotifyMessages(messages);
  if (shown.length === 0) return null;
  const clearAll = async () => {
    const { notifyMessages, readNotifyMessage } = credit.getState();
    // Whatever the service has not deleted stays: it would come back anyway.
    const done = await Promise.all(notifyMessages.map(({ id }) => readNotifyMessage(id)));
    if (done.includes(false)) showGlobalToast('部分通知未能清除，请稍后重试', 'error');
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
    // Not cancelled when the sidebar goes: the user has closed this notice.
    setTimeout(() => {
      // A notice that the service kept opens again.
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
