import { expect, test } from 'vitest';
import { factValueToMarkdown, parseAiAnalysisFromAdditionalInfo } from './ai-analysis';

const text = { type: 'text', title: '结论', data: '**可以**' };
const row = { label: '采购', value: '33 票' };

test.each([
  ['JSON text in a nested field', JSON.stringify({ additional_info: { blocks: [text] } }), [text]],
  [
    'only valid blocks',
    {
      blocks: [
        null,
        { ...text, title: 1 },
        { type: 'list', title: '空', data: [{ label: 1 }] },
        {
          type: 'list',
          title: '依据',
          data: [{ ...row, evidence: ' 海关 ' }, { ...row, evidence: ' ' }, 1],
        },
      ],
      facts: { 忽略: 1 },
    },
    [{ type: 'list', title: '依据', data: [{ ...row, evidence: '海关' }, row] }],
  ],
  ['facts without valid blocks', { blocks: [{}], facts: { 员工: 12 } }, [['员工', 12]]],
  ['nothing in invalid JSON', '{', null],
  ['nothing without content', { blocks: [], facts: {} }, null],
])('parses an analysis: %s', (_, raw, expected) => {
  const analysis = parseAiAnalysisFromAdditionalInfo(raw);
  expect(analysis && (analysis.mode === 'blocks' ? analysis.blocks : analysis.entries)).toEqual(expected);
});

test.each([
  [null, ''],
  [2.5, '2.5'],
  [true, 'true'],
  [['a'], '[\n  "a"\n]'],
])('formats the fact %j as %j', (value, expected) => expect(factValueToMarkdown(value)).toBe(expected));
