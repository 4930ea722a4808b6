import { expect, test } from 'vitest';
import { markdownToPlainText } from './plain-text';

test.each([
  [undefined, ''],
  ['## 标题\n正文 #不是标题', '标题\n正文 #不是标题'],
  ['**粗** *斜* __粗__ _斜_ LED_T8_20W*2', '粗 斜 粗 斜 LED_T8_20W*2'],
  ['60*40*30 cm，1*灯具, 2*螺丝', '60*40*30 cm，1*灯具, 2*螺丝'],
  ['138****5678，139****1234，***重***', '138****5678，139****1234，重'],
  ['```ts\nconst a = 1;\n```', 'const a = 1;'],
  ['用 `npm` 安装', '用 npm 安装'],
  ['见[[3]](a.pdf)与[官网](https://a.example)。', '见 与 。'],
  ['![产品图](a.png)', '产品图'],
  ['* 甲\n+ 乙\n  - 丙', '• 甲\n• 乙\n• 丙'],
  ['1. 甲\n2. 乙\n1.5 万', '甲\n乙\n1.5 万'],
  ['甲\n\n\n\n\n\n乙  ', '甲\n\n乙'],
])('%j', (markdown, text) => expect(markdownToPlainText(markdown)).toBe(text));
