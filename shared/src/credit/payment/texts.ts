import { formatCount } from '@/platform/format-count';
import { readUtc } from '@/platform/time';
import type { MemberRenewalQuote } from '../plans/api';
import type { WechatSubscription } from '../types';

const date = (time: string): string => readUtc(time)?.toLocaleDateString('zh-CN') ?? '';

interface Tip {
  sign: string;
  text: string;
}

/** The notes below the code about the membership being bought. */
export function paymentTips(quote: MemberRenewalQuote | null): Tip[] {
  if (!quote)
    return [
      { sign: '⏳', text: '续费成功后会员有效期在原到期时间上顺延。' },
      { sign: '✨', text: '小鱼干在支付成功后立即发放；按年购买一次性发放全年额度。' },
    ];
  const { mode, queue_start_at, queue_position, current_expire_at, new_expire_at, grant_points } = quote;
  const points =
    typeof grant_points === 'number'
      ? [{ sign: '✨', text: `本次发放 ${formatCount(grant_points)} 小鱼干，支付成功后立即到账。` }]
      : [];
  if (mode === 'downgrade_queue') {
    const start = queue_start_at ? date(queue_start_at) : '当前到期后';
    return [
      {
        sign: '⏳',
        text: `当前会员权益保留至 ${date(current_expire_at)}；所选套餐将于 ${start} 生效（排队第 ${queue_position ?? 1} 位）。`,
      },
      ...points,
      { sign: 'ℹ️', text: '本单为单期购买，不会自动续费；降档不支持退款，当前周期不折抵。' },
    ];
  }
  const text =
    mode === 'queued_upgrade' && queue_start_at
      ? `升级将于 ${date(queue_start_at)} 生效，有效期至 ${date(new_expire_at)}。`
      : `支付成功后有效期至 ${date(new_expire_at)}。`;
  return [{ sign: '⏳', text }, ...points];
}

/** A note that a single purchase does not cancel the monthly subscription with WeChat. */
export const renewalTips = (renewal: WechatSubscription | null): Tip[] =>
  renewal?.status === 'SIGNED' && renewal.next_deduct_at
    ? [
        {
          sign: 'ℹ️',
          text: `您已开通连续包月，下次扣款 ${date(renewal.next_deduct_at)}；不再需要时请在「订阅管理」中取消。`,
        },
      ]
    : [];

export const paidText = ({
  mode,
  queue_start_at,
  queue_position,
  new_expire_at,
}: MemberRenewalQuote): string =>
  mode === 'downgrade_queue' && queue_start_at
    ? `所选套餐将于 ${date(queue_start_at)} 生效（排队第 ${queue_position ?? 1} 位）。`
    : `会员有效期至 ${date(new_expire_at)}。`;
