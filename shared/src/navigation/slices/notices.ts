import { getLatestNotification, markNotificationAsRead } from '../api';
import type { Slice } from '../slice';

type Keys = 'notification' | 'notificationLoaded' | 'refreshNotification' | 'readCurrentNotification';

/** The service's latest notice to everybody. */
export const createNoticeSlice: Slice<Keys> = ({ set, get, isSignedIn }) => ({
  notification: null,
  notificationLoaded: false,

  async refreshNotification() {
    if (!isSignedIn()) return;
    set({ notificationLoaded: false });
    const { data, error } = await getLatestNotification();
    if (error !== undefined) console.error('Failed to get latest notification:', error);
    set(({ notification: known }) => {
      const latest = (error === undefined && data.notification) || known;
      // The answer may be older than what was read here meanwhile.
      const isRead = known?.is_read === true && latest?.id === known.id;
      return {
        notification: latest && isRead ? { ...latest, is_read: true } : latest,
        notificationLoaded: true,
      };
    });
  },

  async readCurrentNotification() {
    const current = get().notification;
    if (!current) return;
    // Before the service answers: a notice closed quickly would open again. If the service misses it, it comes again
    // at the next start.
    set({ notification: { ...current, is_read: true } });
    const { error } = await markNotificationAsRead(current.id);
    if (error) console.error('Failed to mark the notification as read:', error);
  },
});
