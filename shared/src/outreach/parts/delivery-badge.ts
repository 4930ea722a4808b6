import type { EmailTrackingBadgeSpec } from './OutreachEmailTrackingBadge';

/** What is known of a sent mail, the most important first. */
export const DELIVERY_STATES = ['replied', 'bounced', 'failed', 'opened', 'delivered'] as const;
export type DeliveryState = (typeof DELIVERY_STATES)[number];

export function readDeliveryState(status: string | null | undefined): DeliveryState | undefined {
  const text = status?.trim().toLowerCase();
  return DELIVERY_STATES.find((state) => state === text);
}

interface Mail {
  reply_unread?: boolean;
  open_count?: number | null;
}
export function deliveryBadge(
  state: DeliveryState,
  { reply_unread, open_count }: Mail,
): EmailTrackingBadgeSpec {
  switch (state) {
    case 'replied':
      return { kind: 'replied', label: reply_unread ? '已回复 · 未读' : '已回复' };
    case 'bounced':
      return { kind: 'bounced', label: '已退信 · 需换联系人' };
    case 'failed':
      return { kind: 'bounced', label: '发送失败' };
    case 'opened': {
      const times = Number(open_count);
      return { kind: 'opened', label: times > 1 && Number.isFinite(times) ? `已打开 ${times} 次` : '已打开' };
    }
    case 'delivered':
      return { kind: 'unopened', label: '未打开' };
  }
}
