/*
 * Checks snippet parsing and path names with tables of examples, then drives the search page
 * against a test service. The Search wrapper plays the part of the address, and one mock receives
 * both opened paths and reported errors, so the tests look at its last call.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { humanizeKbSearchPath } from './hits';
import { KbSearchPage } from './KbSearchPage';
import { parseSearchSnippet } from './snippet';

/**
 * Writes a match in square brackets and a kept space as a blank, so one string shows text,
 * highlights and spacing.
 */
const formatSnippet = (snippet: string | null) =>
  parseSearchSnippet(snippet)
    .map(
      ({ text, highlight, hasSpaceBefore }) => (hasSpaceBefore ? ' ' : '') + (highlight ? `[${text}]` : text),
    )
    .join('');

// The edge cases include a class "keywords" that is no match, links cut off at the end, and a code
// point beyond the Unicode range that stays undecoded.
test.each([
  [null, ''],
  ['Our **MOQ** is 500', 'Our [MOQ] is 500'],
  ['价格**MOQ**为 500，**认证** **CE**', '价格[MOQ]为 500，[认证] [CE]'],
  ['<p>A<span class=\'hl keyword\'>B</span><SPAN class="keywords">C</SPAN></p>', 'A[B]C'],
  ['## 报价\n\n- **LD-210** - 4.80 美元\n### 图片\n1. `x` | ~~y~~', '报价 [LD-210] - 4.80 美元 图片 x y'],
  ['[认证](/wiki/a.md)....![图](b)<br>[灯](/src/landeng.exam', '认证…图 灯'],
  ['见[**认证**情况](/wiki/a.md)和[**认', '见[认证]情况和**认'],
  ['&amp;lt; &#x4E2D;&#20013; &#x110000; &copy;', '&lt; 中中 &#x110000; &copy;'],
])('formats the snippet %j as %j', (snippet, text) => expect(formatSnippet(snippet)).toBe(text));

test.each([
  ['/deliverables/company-profile.md', '业务档案 / 公司画像'],
  ['/deliverables/new_one.MD', '业务档案 / new one'],
  ['/wiki/product/index.md?v=2', '知识目录 / product'],
  ['/wiki/市场/market_analysis.md', '知识目录 / 市场 / market analysis'],
  ['/src/a/%E5%9B%BE.png', '图片资料 / 图.png'],
  ['/src/100%.png', '图片资料 / 100%.png'],
  ['/other/x.md', '标题'],
])('names %s "%s"', (path, name) => expect(humanizeKbSearchPath({ path, title: '标题' })).toBe(name));

const service = testService({ as: 'complete' });
/** Types without delays. */
const user = userEvent.setup({ delay: null });
const callback = vi.fn<(message: string | null, retry?: () => void) => void>();
/**
 * Holds the trimmed query, as an address would.
 */
function Search({ query = '' }) {
  const [text, setText] = useState(query);
  return (
    <KbSearchPage
      query={text}
      // The address trims the text.
      onChangeQuery={(next) => setText(next.trim())}
      onOpenPage={callback}
      onOpenDeliverable={callback}
      onError={callback}
    />
  );
}
const searches = () => service.requests.filter(({ path }) => path === '/kb/search').length;

test('searches after typing pauses and offers a retry after a failure', async () => {
  render(<Search />, { wrapper: ClientStores });
  const field = screen.getByRole('textbox');
  await user.type(field, 'MOQ 300');
  // The text passes through "MOQ " on the way. If the field took over the trimmed address, it
  // would end as "MOQ300".
  expect(field).toHaveProperty('value', 'MOQ 300');
  await user.click(await screen.findByRole('button', { name: /起订量与交期/ }));
  expect(callback).toHaveBeenLastCalledWith('/wiki/交付与服务/起订量与交期.md');
  // Seven typed characters lead to a single request.
  expect(searches()).toBe(1);

  service.faults.add({ path: '/kb/search', status: 500, times: 1 });
  await user.clear(field);
  // Clearing the field brings back the start view at once, without waiting for a request.
  screen.getByText('输入关键词开始搜索');
  await user.type(field, '打样{Enter}');
  await screen.findByText('搜索没有完成');
  expect(searches()).toBe(2);
  // Calls the retry that came with the last reported error. The fault applied once, so this
  // request succeeds and the error is withdrawn with null.
  act(() => callback.mock.lastCall?.[1]?.());
  await screen.findByText(/^找到 \d+ 条与「打样」相关的内容$/);
  expect(callback).toHaveBeenLastCalledWith(null, undefined);
});

test('keeps the results if the same search fails later', async () => {
  render(<Search query="MOQ" />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: /起订量与交期/ });
  // Forgets earlier calls, so the wait below can only be met by the new failure.
  callback.mockClear();
  service.faults.add({ path: '/kb/search', status: 500, times: 1 });
  await user.click(screen.getByRole('button', { name: '搜索' }));
  await waitFor(() => expect(callback).toHaveBeenLastCalledWith(expect.any(String), expect.any(Function)));
  // The hit is still there, because a failure doesn't replace results that were already found.
  screen.getByRole('button', { name: /起订量与交期/ });
});
