import { HttpError } from '../../core';
import { hostOf } from './address';

export const NEEDS_CONFIRMATION = 52160;
/** Hosts that simulate problems. All other sites work. */
const PROBLEMS: Record<string, { code: number; status: number; reason: string; text: string }> = {
  'unreachable.example': { code: 52158, status: 400, reason: 'unreachable', text: '这个网址打不开' },
  'other.example': { code: 52159, status: 403, reason: 'different', text: '和已有站点对不上' },
  'confirm.example': {
    code: NEEDS_CONFIRMATION,
    status: 409,
    reason: 'needs_confirm',
    text: '需要确认是不是同一家公司',
  },
  'verify.example': { code: 52161, status: 503, reason: 'verify_unavailable', text: '暂时没法完成校验' },
  'parsing.example': { code: 52162, status: 409, reason: 'baseline_pending', text: '资料还在解析' },
};
/** Is accepted, but cannot be read. */
export const BROKEN = 'broken.example';
/** Is read slowly enough to see every stage. */
export const SLOW = 'slow.example';
/** Has failed recently and cannot be tried again yet. */
export const COOLING = 'cooldown.example';

export function assertValidAddress(url: string): void {
  // An e-mail address is not a web site.
  if (url.includes('@') || !/^[^\s.]+(\.[^\s.]+)+$/.test(hostOf(url)))
    throw new HttpError(400, '这个网址不能用', 52131);
}
export const problemOf = (url: string) => PROBLEMS[hostOf(url).replace(/^www\./, '')];

/** Shown to the user when a site needs confirmation. */
export const EVIDENCE = [
  { from: 'https://confirm.example/about', quote: '宁波工厂成立于 2009 年，生产 LED 灯具' },
  { from: 'https://confirm.example/contact', quote: '联系人：林知远' },
];
