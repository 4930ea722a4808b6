import { apiCall, type ApiResult } from '@/core/http';
import type { CreditNotifyMessage, PointsAccount } from './types';

export interface PointsAnswer {
  data?: {
    account?: PointsAccount | null;
    available_points?: number | string;
    quota?: { quota_enabled?: boolean; quota_points?: number | null };
    month_used_points?: number;
  };
}
export interface NotifyAnswer {
  data?: CreditNotifyMessage[];
  questionnaire_records?: unknown[];
}

export const getPointsAccount = (userId: string) =>
  apiCall<PointsAnswer>(`/users/${encodeURIComponent(userId)}/points`);
export const getNotifyMessages = () => apiCall<NotifyAnswer>('/notify-messages');
export const deleteNotifyMessage = (id: number): Promise<ApiResult> =>
  apiCall(`/notify-messages/${encodeURIComponent(id)}`, { method: 'DELETE' });
export const getBackgroundCheckQuota = () => apiCall<{ data?: unknown }>('/member/background-check-quota');
