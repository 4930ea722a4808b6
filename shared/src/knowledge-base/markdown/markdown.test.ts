import { expect, test } from 'vitest';
import { parseInline } from './inline';
import { markdownSize, stripLeadingTitle, visibleMarkdownLength } from './measures';
import { parseKnowledgeMarkdown, type KbMarkdownBlock } from './parse';

const formatParts = (parts: ReturnType<typeof parseInline>) =>
  parts
    .map((part) => {
      if (part.kind === 'text') return part.value;
      const target = part.kind === 'page' ? part.path : part.kind === 'link' ? part.url : '';
      return `<${part.kind} ${part.value}${target && ` ${target}`}>`;
    })
    .join('');
const outline = (block: KbMarkdownBlock): unknown => {
  const { kind } = block;
  if (kind === 'quote') return [kind, ...block.lines.map(formatParts)];
  if (kind === 'table') return [kind, ...block.rows.map((row) => row.map(formatParts).join(' / '))];
  if (kind === 'code') return [kind, block.text];
  if (kind === 'assetImage') return [kind, block.alt, block.path];
  if (kind === 'image') return [kind, block.alt, block.url];
  if (kind === 'hr') return kind;
  return [kind === 'heading' ? `h${block.level} ${block.id}` : kind, formatParts(block.inline)];
};

test.each<[string | undefined, unknown[]]>([
  [undefined, []],
  ['\n  \n', []],
  ['一\n二', [['p', '一'], ['p', '二']]], // prettier-ignore
  ['> a\n```js\n# x\n```\nb', [['quote', 'a'], ['code', '# x'], ['p', 'b']]], // prettier-ignore
  ['```\n未关闭\n', [['code', '未关闭\n']]],
  ['> a\n\n> b\n# 续\n\nc', [['quote', 'a', 'b', '# 续'], ['p', 'c']]], // prettier-ignore
  ['>\n> b', [['quote'], ['quote', 'b']]],
  ['> a\u2028b', [['quote', 'a\u2028b']]],
  ['| x | y |\r\n|---|:--:|\r\n| 1 | |\na | b\n\n# A | B', [['table', 'x / y', '1 / ', 'a / b'], ['table', '# A / B']]], // prettier-ignore
  ['| A \\| B | 5 |', [['table', 'A | B / 5']]],
  ['|only', [['p', '|only']]],
  ['# 概述\n## 概述\n#粘连\n  # 缩进\n# ', [['h1 h-概述', '概述'], ['h2 h-概述', '概述'], ['p', '#粘连'], ['p', '  # 缩进'], ['h1 h-section', '']]], // prettier-ignore
  ['1. 一\n  - 二\n- \n1.5 kg\n- - -\n---', [['li', '一'], ['li', '二'], ['p', '- '], ['p', '1.5 kg'], ['li', '- -'], 'hr']], // prettier-ignore
  ['![标志](src/a.png)\n![](HTTPS://a.de/b.png)\n![x](data.png)', [['assetImage', '标志', '/src/a.png'], ['image', '', 'HTTPS://a.de/b.png']]], // prettier-ignore
])('parses the blocks of %j', (markdown, blocks) =>
  expect(parseKnowledgeMarkdown(markdown).blocks.map(outline)).toEqual(blocks),
);

test.each([
  ['', ''],
  ['价 **300 件** 起，`LD-2`。', '价 <strong 300 件> 起，<code LD-2>。'],
  ['***a*** **a*b** ``c`', '*<strong a>* **a*b** `<code c>'],
  ['138****5678，139****1234，5**箱**', '138****5678，139****1234，5<strong 箱>'],
  ['**MOQ 500****交期**', '<strong MOQ 500><strong 交期>'],
  ['[**a**](/wiki/x.md) **见 [a](b)**', '<page **a** /wiki/x.md> <strong 见 [a](b)>'],
  ['[档案](deliverables/a.md)[源](src/a.pdf)', '<page 档案 /deliverables/a.md><link 源 /src/a.pdf>'],
  ['[官网](https://a.de)[旧](ftp://a.de)[](x)[b][c](#d)', '<link 官网 https://a.de>旧[](x)[b]<link c #d>'],
  ['[x](javascript:alert(1))', 'x)'],
  ['见 ![图](src/a.png) ![](http://a.de) ![y](z)', '见 <link ［图片］图 /src/a.png> <link ［图］http://a.de http://a.de> <muted ［图片］y>'], // prettier-ignore
  ['[没有结束](a **b**', '[没有结束](a <strong b>'],
])('parses the line %j', (line, parts) => expect(formatParts(parseInline(line))).toBe(parts));

test('parses a very long line of markup quickly', () => {
  const line = '[a*`'.repeat(20_000) + '**b**';
  expect(parseInline(line).at(-1)).toEqual({ kind: 'strong', value: 'b' });
});

test('measures text without markup and without the title', () => {
  const sizes = ['', '字'.repeat(524), '字'.repeat(525), '## 𠮷 [a b](x)\n```\n很长\n```![图](y)'].map(
    markdownSize,
  );
  expect(sizes).toEqual([{ chars: 0, minutes: 1 }, { chars: 524, minutes: 1 }, { chars: 525, minutes: 2 }, { chars: 3, minutes: 1 }]); // prettier-ignore
  expect(visibleMarkdownLength('# 标题\n\n> 1. **a** [b c](x)\n```js\nd\n```\n| e | <br>')).toBe(7);
  expect(['\n# 公司画像\n\n 正文', '## 小节\n正文', ''].map(stripLeadingTitle)).toEqual([
    ' 正文',
    '## 小节\n正文',
    '',
  ]);
});
