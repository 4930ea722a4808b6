import { HttpError } from '../../core/responses';
import { hostOf } from './address';

/** Addresses that stand for everything that can be wrong with a site. Any other one is fine. */
const TROUBLES: Record<string, { code: number; status: number; reason: string; text: string }> = {
  'unreachable.example': { code: 52158, status: 400, reason: 'unreachable', text: '这个网址打不开' },
  'other.example': { code: 52159, status: 403, reason: 'different', text: '和已有站点对不上' },
  'confirm.example': { code: 52160, status: 409, reason: 'needs_confirm', text: '需要确认是不是同一家公司' },
  'verify.example': { code: 52161, status: 503, reason: 'verify_unavailable', text: '暂时没法完成校验' },
  'parsing.example': { code: 52162, status: 409, reason: 'baseline_pending', text: '资料还在解析' },
};
/** Accepted, but nothing can be read from it. */
export const BROKEN = 'broken.example';
/** Takes as long as it takes to look at every stage. */
export const SLOW = 'slow.example';
/** Has just failed. */
export const COOLING = 'cooldown.example';

export function refuseUnusable(url: string): void {
  // An e-mail address names no site.
  if (url.includes('@') || !/^[^\s.]+(\.[^\s.]+)+$/.test(hostOf(url)))
    throw new HttpError(400, '这个网址不能用', 52131);
}
export const troubleWith = (url: string) => TROUBLES[hostOf(url).replace(/^www\./, '')];

/** What the user is shown when a site has to be confirmed. */
export const EVIDENCE = [
  { from: 'https://confirm.example/about', quote: '宁波工厂成立于 2009 年，生产 LED 灯具' },
  { from: 'https://confirm.example/contact', quote: '联系人：林知远' },
];
