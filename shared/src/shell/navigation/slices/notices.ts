/*
 * Holds the latest notice and its read mark in the navigation store. Refreshing fetches it for a
 * signed-in user, and reading it tells the service first and then marks the local copy.
 */
import { apiCall } from '@/core/http';
import type { Slice } from '../slice';
import type { LatestNotification } from '../types';

type Keys = 'notification' | 'notificationLoaded' | 'refreshNotification' | 'readCurrentNotification';

/** The service's latest notice to everybody. */
export const createNoticeSlice: Slice<Keys> = ({ set, get, isSignedIn }) => ({
  notification: null,
  notificationLoaded: false,

  async refreshNotification() {
    if (!isSignedIn()) return;
    set({ notificationLoaded: false });
    const { data, error } = await apiCall<{ notification?: LatestNotification | null }>('/notification');
    if (error) console.error('Failed to get latest notification:', error);
    // After an error or an empty answer the previous notice stays, yet loaded still becomes true,
    // so nobody waits forever.
    set(({ notification }) => ({
      notification: data?.notification ?? notification,
      notificationLoaded: true,
    }));
  },

  async readCurrentNotification() {
    // Remembered across the request: if a refresh brings another notice meanwhile, the ids differ
    // and the newer one stays unread.
    const current = get().notification;
    if (!current) return;
    const { error } = await apiCall(`/notification/${encodeURIComponent(current.id)}/read`, {
      method: 'POST',
    });
    if (error) console.error('Failed to mark the notification as read:', error);
    // Closed is closed; if the service missed it, the notice comes again at the next start.
    set(({ notification }) => ({
      notification: notification?.id === current.id ? { ...notification, is_read: true } : notification,
    }));
  },
});
