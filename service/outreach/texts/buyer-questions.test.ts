import { expect, test } from 'vitest';
import { withStatedFacts } from '../../trade/company-facts';
import { LAMPS, type Trade } from '../../trade/example';
import { goodsByName } from '../../trade/goods';
import { answerQuestions, questionsIn } from './buyer-questions';

const CUPS: Trade = { ...LAMPS, goods: [goodsByName('保温杯')], facts: {}, statements: [] };

test.each([
  ['回复第一家：他问能不能做私人标签，价格多少', [], ['贴牌', '单价']],
  ['可以，回复第一家：他问能不能贴牌', ['We can produce under your own brand.'], []],
  ['不能贴牌，回复第一家：他问能不能贴牌', [expect.stringMatching(/cannot|do not/)], []],
  ['回复第一家：他同意价格，要我们发PI', [], ['形式发票']],
  ['回复第一家：他要报价，目标价 5 美金一个', [], ['单价']],
  [
    'Hello,\n\nWe pay 30 % in advance and the rest in 30 days. Is that possible? Do you have a shop in Rome?\n\nRegards',
    [],
    ['付款方式', 'Do you have a shop in Rome?'],
  ],
  [
    '他问价格和交期，500ml的3.6美金，打样确认后30天出货',
    [
      'Our price for 500 ml vacuum flasks is USD 3.60 each.',
      'We ship within 30 days of your approving the sample.',
    ],
    [],
  ],
  [
    '他问能不能便宜，便宜3%可以，但要5000个以上',
    ['We can offer a 3% discount for orders of at least 5,000 pcs.'],
    [],
  ],
  ['他问价格，蓝牙款的5美金', [], ['单价']],
  ['她问有没有COA，COA没有', ['Unfortunately, we do not have a certificate of analysis.'], []],
])('answers only with what the user says: %s', (text, expected, others) => {
  const trade = withStatedFacts(CUPS, text);
  const { sentences, open } = answerQuestions(questionsIn(text, trade), text, trade);
  expect(sentences).toEqual(expected);
  expect(open.map(({ chinese }) => chinese)).toEqual(others);
});
