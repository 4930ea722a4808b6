import { expect, test } from 'vitest';
import { rewritePage } from './rewrite';

const PAGE = `# 公司画像

我们做灯具，主要供货欧洲。团队有 140 人。

## 凭什么

- 7 天出样，30 天交货
- 300 件起订
- 两年质保

## 提醒

ENEC 认证正在办理，不要写进报价单。
`;
const WARRANTY = { title: '售后', text: '不良品在下一单补发。' };
const edit = (request: string, passage = '') =>
  rewritePage(
    { markdown: PAGE, passage, findSource: (topic) => (topic === '售后' ? WARRANTY : undefined) },
    request,
  );

test.each([
  ['删掉第二条', '- 300 件起订\n', ''],
  ['删掉「提醒」一节', '\n## 提醒\n\nENEC 认证正在办理，不要写进报价单。\n', ''],
  ['第一段改短一点', '。团队有 140 人。', '。'],
  ['「凭什么」只留两条', '- 两年质保\n', ''],
  ['交期改成 25 天', '30 天交货', '25 天交货'],
  ['把起订量改成500件', '300 件', '500 件'],
  ['员工人数改成 95 人', '140 人', '95 人'],
  ['起订量改成 2 万件', '300 件', '2 万件'],
  ['删掉两年质保', '- 两年质保\n', ''],
  ['加上我们有18条生产线', '报价单。\n', '报价单。\n\n我们有18条生产线\n'],
  ['我们年产 30 万件，有 CE 认证', '报价单。\n', '报价单。\n\n我们年产 30 万件，有 CE 认证。\n'],
  ['把“灯具”改成“灯饰”', '灯具', '灯饰'],
  ['最后一段改成「暂无」', 'ENEC 认证正在办理，不要写进报价单。', '暂无'],
  ['在「凭什么」下面补一条：自有模具，可定制', '- 两年质保\n', '- 两年质保\n- 自有模具，可定制\n'],
  ['加一节关于售后', '报价单。\n', '报价单。\n\n## 售后\n\n不良品在下一单补发。\n'],
])('"%s" changes only what it names', (request, old, next) => {
  const { markdown, unknown } = edit(request);
  expect(markdown).toBe(PAGE.replace(old, () => next));
  expect(unknown).toEqual([]);
});

test('changes only the selected passage', () => {
  const passage = '7 天出样，30 天交货';
  expect(edit('删掉', passage).markdown).toBe(PAGE.replace(`- ${passage}\n`, ''));
  expect(edit('改成「现货」', passage).markdown).toBe(PAGE.replace(passage, '现货'));
});

test.each([
  '语气更活泼',
  '价格都加 10%',
  '翻译成英文',
  '删掉交期',
  '把“台灯”改成“吊灯”',
  '补一段客户案例',
  '删掉第九段',
  '把第二章改成表格',
])('"%s" is not possible and changes nothing', (request) => {
  const { markdown, notes, unknown } = edit(request);
  expect(markdown).toBe(PAGE);
  expect([...notes, ...unknown]).toHaveLength(1);
});
