import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const draw = (content: string, isStreaming = false) =>
  render(
    <StreamMarkdownWrapper content={content} isVerySmallScreen={false} deferMermaidRender={isStreaming} />,
  ).container;

/** The rendered HTML without classes and wrappers; formulas are replaced by their source. */
const html = (content: string, isStreaming = false) => {
  const container = draw(content, isStreaming);
  for (const formula of container.querySelectorAll('[role=math]'))
    formula.textContent = formula.getAttribute('aria-label');
  return container.innerHTML
    .replace(/ (?:class|style|target|rel|role|aria-label)="[^"]*"/g, '')
    .replace(/<\/?(?:div|span)>/g, '');
};

test.each([
  ['**“重点”**客户', '<p><strong>“重点”</strong>客户</p>'],
  ['客户**（重点）**和**其他**', '<p>客户<strong>（重点）</strong>和<strong>其他</strong></p>'],
  ['**注意：**必须**CE(IEC)**认证', '<p><strong>注意：</strong>必须<strong>CE(IEC)</strong>认证</p>'],
  ['涨了**100%**以上', '<p>涨了<strong>100%</strong>以上</p>'],
  ['*斜体*和 a ** b', '<p><em>斜体</em>和 a ** b</p>'],
  ['**a *b* c** snake_case_name', '<p><strong>a <em>b</em> c</strong> snake_case_name</p>'],
  ['尺寸 10*20*30 cm，**共 2*3 箱**', '<p>尺寸 10*20*30 cm，<strong>共 2*3 箱</strong></p>'],
  ['60cm*40cm*30cm，T8_20W*2', '<p>60cm*40cm*30cm，T8_20W*2</p>'],
  ['1*灯具, 2*螺丝, 长*宽*高', '<p>1*灯具, 2*螺丝, 长*宽*高</p>'],
  ['灯具*2，螺丝*3，成本*1.1*汇率', '<p>灯具*2，螺丝*3，成本*1.1*汇率</p>'],
  ['租金*12*个月', '<p>租金*12*个月</p>'],
  ['每箱12*20个，大约*30*天', '<p>每箱12*20个，大约<em>30</em>天</p>'],
  [
    '138****5678，139****1234，尾号 139****，li***@a.example，wa***@b.example',
    '<p>138****5678，139****1234，尾号 139****，li***@a.example，wa***@b.example</p>',
  ],
  ['张**、李**，**王**先生', '<p>张**、李**，<strong>王</strong>先生</p>'],
  ['见[附件](含税价，不含运费）。', '<p>见[附件](含税价，不含运费）。</p>'],
  ['5~10 天到 20~30 天，~~作废~~。', '<p>5~10 天到 20~30 天，<del>作废</del>。</p>'],
  ['价格 $100 到 $200，A&amp;B &lt;b&gt;', '<p>价格 $100 到 $200，A&amp;B &lt;b&gt;</p>'],
  ['10$-20$，US$/MT 或 US$/kg', '<p>10$-20$，US$/MT 或 US$/kg</p>'],
  ['$$a$$ 与 $$b$$', '<p>a 与 b</p>'],
  ['增长\\[1\\]，价\\(含税\\)，\\(a+b\\)', '<p>增长[1]，价(含税)，a+b</p>'],
  ['\\[公告\\]', '<p>[公告]</p>'],
  ['m<sup>2</sup><br/>x <b>粗</b> <客户名>', '<p>m<sup>2</sup> x <strong>粗</strong> &lt;客户名&gt;</p>'],
  ['访问https://a.example/x，谢谢', '<p>访问<a href="https://a.example/x">https://a.example/x</a>，谢谢</p>'],
  ['[手册][m]\n\n[m]: https://a.example', '<p><a href="https://a.example">手册</a></p>'],
  [
    '| 公司 | 价 |\n|---|---|\n| Acme | LED | 5 |',
    '<table><thead><tr><th>公司</th><th>价</th></tr></thead><tbody><tr><td>Acme</td><td>LED</td><td>5</td></tr></tbody></table>',
  ],
  [
    '| 项 | 价 |\n|---|---|\n甲 | 5\n共一行',
    '<table><thead><tr><th>项</th><th>价</th></tr></thead><tbody><tr><td>甲</td><td>5</td></tr></tbody></table><p>共一行</p>',
  ],
  [
    '<table><tr><th colspan="2">报价</th></tr>\n<tr><td>100</td><td>5.20</td></tr></table>',
    '<table><tbody><tr><th colspan="2">报价</th></tr><tr><td>100</td><td>5.20</td></tr></tbody></table>',
  ],
  ['见 <a href="https://a.example">官网</a>', '<p>见 <a href="https://a.example">官网</a></p>'],
  [
    '[图](https://a.example/?a=1&amp;b=2) [目录](acme.example/led)',
    '<p><a href="https://a.example/?a=1&amp;b=2">图</a> <a href="https://acme.example/led">目录</a></p>',
  ],
  [
    '[官网](acme.example/led) [邮箱](ann@acme.example) [报价](报价.pdf) [价](price.pdf)',
    '<p><a href="https://acme.example/led">官网</a> <a href="mailto:ann@acme.example">邮箱</a> 报价 价</p>',
  ],
  [
    '[年报](https://a.example/Annual Report 2024.pdf)',
    '<p><a href="https://a.example/Annual%20Report%202024.pdf">年报</a></p>',
  ],
  ['[注]: 不含运费', '<p>[注]: 不含运费</p>'],
  [
    '共 12[1][2] 票\n\n[1]: https://a.example\n[2]: https://b.example "海关"',
    '<p>共 12<a href="https://a.example">[1]</a><a href="https://b.example" title="海关">[2]</a> 票</p>' +
      '<p>[1] <a href="https://a.example">https://a.example</a></p><p>[2] <a href="https://b.example">海关</a></p>',
  ],
  ['a <!-- 藏 --> b\n\n<!-- 没有结束\n\n其余', '<p>a  b</p><p>&lt;!-- 没有结束<br><br>其余</p>'],
  ['3. c\n4. d', '<ol start="3"><li>c</li><li>d</li></ol>'],
  [
    `1. ${'长'.repeat(200)}\n   \n   说明\n\n2. b`,
    `<ol start="1"><li><p>${'长'.repeat(200)}</p><p>说明</p></li><li>b</li></ol>`,
  ],
  ['见**重点\n客户**。', '<p>见<strong>重点<br>客户</strong>。</p>'],
  [
    '| 姓名 | 价 |\n|---|---|\n| 张** | 5 |',
    '<table><thead><tr><th>姓名</th><th>价</th></tr></thead><tbody><tr><td>张**</td><td>5</td></tr></tbody></table>',
  ],
])('%s', (source, expected) => {
  expect(html(source)).toBe(expected);
});

test.each([
  ['客户 **重点', '<p>客户 <strong>重点</strong></p>'],
  ['客户，*', '<p>客户，</p>'],
  ['客户 **重点*', '<p>客户 <strong>重点</strong></p>'],
  ['见[手册](https://a.ex', '<p>见手册</p>'],
  ['见[手册]', '<p>见手册</p>'],
  ['见[附件](含税价，不', '<p>见[附件](含税价，不</p>'],
  ['文字\n# ', '<p>文字</p>'],
  ['用 `MO', '<p>用 <code>MO</code></p>'],
  ['率$$M = \\frac{P', '<p>率</p>'],
  ['文字\n-', '<p>文字</p>'],
  ['| 公司 | 国', '<table><thead><tr><th>公司</th><th>国</th></tr></thead></table>'],
])('hides incomplete syntax while streaming: %s', (source, expected) => {
  expect(html(source, true)).toBe(expected);
});

test('untrusted text cannot run scripts or load anything', () => {
  const container = draw(
    `<script>alert(1)</script>\n\n<img src=x onerror=alert(1)> [a](javascript:alert(1)) [b](data:text/html,x) [c](file:///etc/passwd)\n\n<div style="position:fixed" onclick="x()">内容</div>\n\n![p](javascript:x) <iframe src="https://a.example"></iframe>`,
  );
  expect(container.querySelectorAll('script, img, iframe, a, [onclick], [onerror]')).toHaveLength(0);
  expect(container.textContent).toContain('内容');
});

test('extremely nested text is shown as its source', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const container = draw(`${'>'.repeat(5000)} 底\n\n${'- '.repeat(3000)}底\n\n${'['.repeat(3000)}\n\n之后`);
  expect(container.querySelectorAll('*').length).toBeLessThan(500);
  expect(container.textContent).toContain('之后');
});

test('a long table, rendered in pieces, is one table with one header for screen readers', () => {
  draw(`| 公司 | 国家 |\n| --- | --- |\n${'| Green Pump | 越南 |\n'.repeat(300)}`);
  expect(document.querySelectorAll('table').length).toBeGreaterThan(3);
  expect(screen.getAllByRole('table')).toHaveLength(1);
  expect(screen.getAllByRole('columnheader')).toHaveLength(2);
  expect(screen.getAllByRole('row')).toHaveLength(301);
});
