import { expect, test } from 'vitest';
import { humanizeKbSearchPath } from './hits';
import { parseSearchSnippet } from './snippet';

const shown = (snippet: string | null) =>
  parseSearchSnippet(snippet)
    .map(({ text, highlight, spaced }) => (spaced ? ' ' : '') + (highlight ? `[${text}]` : text))
    .join('');

test.each([
  [null, ''],
  ['Our **MOQ** is 500', 'Our [MOQ] is 500'],
  ['价格**MOQ**为 500，**认证** **CE**', '价格[MOQ]为 500，[认证] [CE]'],
  ['<p>A<span class=\'hl keyword\'>B</span><SPAN class="keywords">C</SPAN></p>', 'A[B]C'],
  ['## 报价\n\n- **LD-210** - 4.80 美元\n### 图片\n1. `x` | ~~y~~', '报价 [LD-210] - 4.80 美元 图片 x y'],
  ['[认证](/wiki/a.md)....![图](b)<br>[灯](/src/landeng.exam', '认证…图 灯'],
  ['&amp;lt; &#x4E2D;&#20013; &#x110000; &copy;', '&lt; 中中 &#x110000; &copy;'],
])('the snippet %j reads %j', (snippet, text) => expect(shown(snippet)).toBe(text));

test.each([
  ['/deliverables/company-profile.md', '业务档案 / 公司画像'],
  ['/deliverables/new_one.MD', '业务档案 / new one'],
  ['/wiki/product/index.md?v=2', '知识目录 / product'],
  ['/wiki/市场/market_analysis.md', '知识目录 / 市场 / market analysis'],
  ['/src/a/%E5%9B%BE.png', '图片资料 / 图.png'],
  ['/src/100%.png', '图片资料 / 100%.png'],
  ['/other/x.md', '标题'],
])('%s is called %s', (path, name) => expect(humanizeKbSearchPath({ path, title: '标题' })).toBe(name));
