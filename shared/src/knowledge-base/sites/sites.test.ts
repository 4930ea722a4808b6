import { expect, test } from 'vitest';
import { sameSiteLoose, siteHostKey } from '../api/host-key';
import {
  allSitesFailedText,
  buildStageSiteErrorMessage,
  siteActionErrorMessage,
  siteEvidenceRows,
} from './messages';
import { siteStatusView } from './status';

test('compares sites by host only', () => {
  expect(siteHostKey('HTTPS://me:secret@www.Acme.example.:8080/a?b#c')).toBe('acme.example');
  expect(sameSiteLoose('shop.acme.example', 'acme.example')).toBe(false);
  expect(sameSiteLoose(' ', null)).toBe(false);
});

test.each([
  [{ status: 'RUNNING', used: 0, allocated: 24 }, '已抓 0', '本轮分配 24'],
  [{ status: 'done' }, '已完成', null],
  [{ status: 'failed', reason: 'unreachable' }, '抓取失败', '打不开或没有可用内容'],
  [{ status: 'skipped', reason: 'Private' }, '已跳过', '内网地址不能抓取'],
  [{ status: 'skipped', reason: 'timeout' }, '已跳过', '这个站没通过检查'],
  [{ status: 'odd' }, '已抓取', null],
])('shows the site status %o as "%s"', (progress, label, hint) =>
  expect(siteStatusView({ lastCrawledAt: '2026-01-01' }, { url: 'a', ...progress })).toMatchObject({
    label,
    hint,
  }),
);

test.each([
  [{ status: 409 }, '这个站已经在库里了（www 和裸域算同一个站）'],
  [{ status: 500, networkError: true }, '网络不太好，这次没提交成功，再试一次'],
  [{ status: 500 }, '这次没加上，稍后再试一次'],
  [{ status: 400, reason: 'KB_SITE_RATE_LIMITED' }, '加站太频繁，请稍后再试'],
  [
    { status: 409, errorCode: 52157, reason: 'confirm_quota' },
    '这个企业档案已经手动确认过一个站点了，这次不能再手动确认，可以联系客服处理',
  ],
])('finds the message for a site refused with %o', (refusal, text) =>
  expect(siteActionErrorMessage(refusal)).toBe(text),
);

test('lists each failed site of a build once', () => {
  const skipped = [
    { url: 'https://a.example/x', reason: 'unreachable', message: 'network error' },
    { url: 'http://www.a.example', reason: 'different' },
    { url: ' ' },
  ];
  const text = '这些网站都没能加入企业档案，请检查网址';
  expect(allSitesFailedText(skipped)).toBe(`${text}：https://a.example/x（打不开或没有可用内容）`);
  expect(allSitesFailedText('none')).toBe(text);
  expect(buildStageSiteErrorMessage({ status: 400, reason: 'duplicate_input' })).toMatch('同一个站');
  expect(buildStageSiteErrorMessage({ status: 500 })).toBeNull();
  expect(siteEvidenceRows([{ page: 'p', quote: 'q' }, { from: 'x', quote: ' ' }, null])).toEqual([
    { page: 'p', quote: 'q' },
  ]);
});
