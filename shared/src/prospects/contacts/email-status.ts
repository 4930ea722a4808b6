import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';
import type { EmailStatus } from '../data/key-contact';

export const EMAIL_VERIFICATION_TIMELINESS_HINT = '邮箱验证具有时效性，建议使用近期验证的邮箱以确保触达率。';

interface GuideItem {
  status: EmailStatus;
  statusLabel: string;
  description: string;
}

const UNKNOWN: GuideItem = {
  status: 'unknown',
  statusLabel: '邮箱无法验证',
  description:
    '系统暂时无法确认该邮箱地址是否有效，不代表该邮箱一定无效。建议谨慎使用，并以实际邮件投递结果为准。',
};

/** The possible results of a verification. */
export const EMAIL_VERIFICATION_GUIDE_ITEMS: readonly GuideItem[] = [
  {
    status: 'valid',
    statusLabel: '邮箱验证有效',
    description:
      '系统检测到该邮箱地址有效，可以正常接收邮件。但邮箱验证结果仅供参考，仍无法保证邮件一定不会退信，实际投递结果可能受到邮箱服务器、收件箱状态等因素影响。',
  },
  {
    status: 'invalid',
    statusLabel: '无效邮箱',
    description:
      '系统检测到该邮箱地址无效或无法正常接收邮件，向该地址发送邮件导致退信的风险较大。建议谨慎使用，并以实际邮件投递结果为准。',
  },
  UNKNOWN,
];

const itemOf = (status: string): GuideItem =>
  EMAIL_VERIFICATION_GUIDE_ITEMS.find((item) => item.status === status) ?? UNKNOWN;

export const getEmailStatusLabel = (status: string): string => itemOf(status).statusLabel;
export const getEmailVerificationGuideDescription = (status: string): string => itemOf(status).description;

/** Formats a time as "2025-3-7 09:05" in local time; other text is returned unchanged. */
export function formatEmailVerifiedAt(time: string): string {
  const day = readUtc(time);
  return day ? `${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()} ${clockTime(day)}` : time;
}
