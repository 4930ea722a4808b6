/*
 * Checks quoteDiagramTexts against the real mermaid parser, and compares exact output where a pie
 * chart gains a slice.
 */
import mermaid from 'mermaid';
import { expect, test } from 'vitest';
import { quoteDiagramTexts } from './quote-diagram-texts';

test.each([
  'flowchart TD\n  A[德国买家 (Nordwind)] --> B(报价: FOB $5.2/件 (含税))\n  B --> C{接受 (全部)?}\n  C -->|是 (30%)| D[[下单]]',
  'graph LR\n  A["好 (1)"] --> B[(数据库)]; B --- C((圆)) & D[价格 [美元]]\n  subgraph 第一步 (准备)\n    E[选品]:::big\n  end',
  'pie title 进口来源\n  中国 : 45.5%\n  "越南" : 20%',
  'xychart-beta\n  title 月度进口额\n  x-axis 月份 [1月, 2月]\n  y-axis 万美元 0 --> 100\n  bar [30, 50]',
])('adds missing quotes, so that the diagram is valid: %j', async (source) => {
  // The source must fail first; otherwise the case would pass even if quoting changed nothing.
  await expect(mermaid.parse(source)).rejects.toThrow();
  await expect(mermaid.parse(quoteDiagramTexts(source))).resolves.toBeTruthy();
});

test('completes the shares of a pie chart to 100 %', () => {
  // 100 - 45 - 20 leaves 35, written with one decimal.
  expect(quoteDiagramTexts('pie\n  中国 : 45%\n  越南 : 20%\n')).toBe(
    'pie\n  "中国" : 45\n  "越南" : 20\n  "其他" : 35.0',
  );
  // Without a percent sign the sizes are plain amounts, so no slice is added.
  expect(quoteDiagramTexts('pie\n  中国 : 45\n  越南 : 20')).toBe('pie\n  "中国" : 45\n  "越南" : 20');
});
