import { getLatestNotification, markNotificationAsRead } from '../api';
import type { NoticeSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';

/** The service's latest notice to all users. */
export const createNoticeSlice: CreateSlice<NoticeSlice> = ({ set, get, isSignedIn }) => ({
  notification: null,
  notificationLoaded: false,

  async refreshNotification() {
    if (!isSignedIn()) return;
    set({ notificationLoaded: false });
    const { data, error } = await getLatestNotification();
    if (error !== undefined) console.error('Failed to get latest notification:', error);
    set(({ notification: previous }) => {
      const latest = (error === undefined && data.notification) || previous;
      // The response may be older than the user's reading of the notice.
      const isRead = previous?.is_read === true && latest?.id === previous.id;
      return {
        notification: latest && isRead ? { ...latest, is_read: true } : latest,
        notificationLoaded: true,
      };
    });
  },

  async readCurrentNotification() {
    const current = get().notification;
    if (!current) return;
    // Set before the request, or a notice that is closed quickly would open again. If the request fails, the
    // notice is shown again at the next start.
    set({ notification: { ...current, is_read: true } });
    const { error } = await markNotificationAsRead(current.id);
    if (error) console.error('Failed to mark the notification as read:', error);
  },
});
