import { expect, test } from 'vitest';
import { rewritePage } from './rewrite';

const PAGE = `# 公司画像

我们做灯具，主要供货欧洲。团队有 140 人。

## 凭什么

7 天出样。30 天交货。两年质保。支持试单。

## 提醒

ENEC 认证正在办理，不要写进报价单。
`;

test.each([
  ['把第一段改短', '。团队有 140 人。', '。'],
  ['把“灯具”改成“灯饰”', '灯具', '灯饰'],
  ['最后一段改成「暂无」', 'ENEC 认证正在办理，不要写进报价单。', '暂无'],
  // The client suggests these three.
  ['把第一章改成三句话。', '支持试单。', ''],
  ['把「凭什么」压到三句话。', '支持试单。', ''],
  ['把这一页的简介改成两段。', '供货欧洲。', '供货欧洲。\n\n'],
  ['删掉第三段', 'ENEC 认证正在办理，不要写进报价单。\n', ''],
  ['在第一章加一段：自有模具，可定制', '支持试单。\n', '支持试单。\n\n自有模具，可定制\n'],
])('"%s" changes only what it names', (request, old, next) =>
  expect(rewritePage(PAGE, '', request).trim()).toBe(PAGE.replace(old, () => next).trim()),
);

test('the title of a document is its first chapter', () => {
  expect(rewritePage(PAGE, '', '把第二章改成三句话。', true)).toBe(PAGE.replace('支持试单。', ''));
});

test.each([
  ['30 天交货。', PAGE.replace('30 天交货。', '现货。')],
  ['支持试单。\n提醒\nENEC 认证', PAGE.replace('支持试单。\n\n## 提醒\n\nENEC 认证', '现货。')],
  ['不在这一页', PAGE],
])('changes only the selected passage "%s"', (passage, changed) =>
  expect(rewritePage(PAGE, passage, '改成「现货。」')).toBe(changed),
);

test.each(['语气更活泼', '翻译成英文', '把“台灯”改成“吊灯”', '删掉第九段'])(
  '"%s" is not possible and changes nothing',
  (request) => expect(rewritePage(PAGE, '', request)).toBe(PAGE),
);
