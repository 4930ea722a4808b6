import { apiCall, readBody, readList, sendChange, type ApiResult } from '@/core/http';
import { readEnvelope, type Envelope } from './envelope';
import type { NotifyMessage, MemberAccount, WechatSubscription } from './types';

interface PointsAccount {
  account?: MemberAccount | null;
  available_points?: number | string;
  quota?: { quota_enabled?: boolean; quota_points?: number | null };
  month_used_points?: number;
  wechat_subscription?: WechatSubscription | null;
}

export const getPointsAccount = async (userId: string): Promise<ApiResult<PointsAccount>> =>
  readBody(
    await apiCall<{ data?: PointsAccount }>(`/users/${encodeURIComponent(userId)}/points`),
    ({ data }) => data,
  );

export const getNotifyMessages = async (): Promise<
  ApiResult<{ items: NotifyMessage[]; questionnaireRecords: unknown[] }>
> =>
  readList(
    await apiCall<{ data?: NotifyMessage[]; questionnaire_records?: unknown[] }>('/notify-messages'),
    ({ data, questionnaire_records: records }) => ({
      items: data,
      questionnaireRecords: Array.isArray(records) ? records : [],
    }),
  );
export const deleteNotifyMessage = async (id: number): Promise<ApiResult> =>
  readEnvelope(
    await sendChange<Envelope<unknown>>(
      'DELETE',
      `/notify-messages/${encodeURIComponent(id)}`,
      null,
      'repeatable',
    ),
    '删除通知消息失败',
  );
/** The quota is null for users without one. */
export const getBackgroundCheckQuota = async (): Promise<ApiResult<{ quota: unknown }>> =>
  readBody(await apiCall<{ data?: unknown }>('/member/background-check-quota'), ({ data = null }) => ({
    quota: data,
  }));
