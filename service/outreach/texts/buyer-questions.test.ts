import { expect, test } from 'vitest';
import { withStatedFacts } from '../../trade/company-facts';
import { LAMPS, type Trade } from '../../trade/example';
import { goodsByName } from '../../trade/goods';
import { answerQuestions, answerWith, questionsIn } from './buyer-questions';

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

test.each([
  [
    'Can you fit a UK socket?',
    '可以装，每个加6美金',
    'Yes, we can fit a UK socket. There is an extra charge of USD 6 each.',
  ],
  ['Can you cut them to 10 m?', 'yes, no extra charge', 'Yes, we can cut them to 10 m. No extra charge.'],
  ['Is the steel galvanised?', '不是', '“Is the steel galvanised?” No.'],
  ['What width do you have?', '2.8米和3米', 'The width is 2.8 m and 3 m.'],
  ['What is the breaking load?', '3 tons; tested by SGS', 'The breaking load is 3 tons. Tested by SGS.'],
  [
    'Do you accept payment 60 days after delivery?',
    'For the first order, 30% deposit. But later we can discuss it.',
    'For the first order, 30% deposit. But later we can discuss it.',
  ],
])('what the user enters for a question answers it: %s %s', (asked, words, expected) => {
  const [question] = questionsIn(`Hello, thank you for your offer. ${asked} Regards, Jan`, CUPS);
  expect(answerWith(words, question!, CUPS).sentences.join(' ')).toBe(expected);
});
