import { expect, test } from 'vitest';
import { withStatedFacts } from '../../trade/company-facts';
import { LAMPS, type Trade } from '../../trade/example';
import { goodsByName } from '../../trade/goods';
import { answerQuestions, promiseAnswers, questionsIn } from './buyer-questions';

const CUPS: Trade = { ...LAMPS, goods: [goodsByName('保温杯')], facts: {}, statements: [] };

test.each([
  [
    '回复第一家：他问能不能做私人标签，价格多少',
    [],
    /^I will confirm the price .* whether we can produce under/,
  ],
  ['可以，回复第一家：他问能不能贴牌', ['We can produce under your own brand.'], /^$/],
  ['不能贴牌，回复第一家：他问能不能贴牌', [expect.stringMatching(/cannot|do not/)], /^$/],
  ['回复第一家：他同意价格，要我们发PI', [], /^I will send you a pro forma invoice shortly\.$/],
  ['回复第一家：他要报价，目标价 5 美金一个', [], /^I will confirm the price shortly\.$/],
  [
    'Hello,\n\nWe pay 30 % in advance and the rest in 30 days. Is that possible? Do you have a shop in Rome?\n\nRegards',
    [],
    /^I will confirm the payment terms shortly\. I will also answer your other question\.$/,
  ],
])('answers only with what the user says: %s', (text, expected, promise) => {
  const trade = withStatedFacts(CUPS, text);
  const { answers, open } = answerQuestions(questionsIn(text, trade), text, trade);
  expect(answers).toEqual(expected);
  expect(promiseAnswers(open)).toMatch(promise);
});
