import type { ChatInterrupt } from '@/conversation/types';
import type { ScriptInput, AnswerScript } from './script';

const MARKET_CHOICES = [
  { label: '德国', description: '进口量大，重视认证与交期' },
  { label: '法国', description: '重视设计，适合中高端' },
  { label: '波兰', description: '增长快，价格较敏感' },
  { label: '美国', description: '订单大，关税需要提前测算' },
];
const CUSTOMERS = [{ label: '批发商' }, { label: '连锁零售' }, { label: '工程公司' }, { label: '线上卖家' }];

const makeQuestion = (id: string, question: string, options: { label: string }[], multi_select = false) => ({
  id,
  question,
  options,
  multi_select,
});

function questionFor({ text }: ScriptInput): ChatInterrupt {
  const common = { approval_scope: 'ask_user_question', allow_text_input: true };
  if (/几个问题|多个问题|问卷|需求/.test(text)) {
    return {
      ...common,
      message: '回答三个小问题，我就能开始筛选',
      questions: [
        makeQuestion('market', '先从哪个市场开始？', MARKET_CHOICES),
        makeQuestion('customer', '希望找到哪些类型的客户？可以多选', CUSTOMERS, true),
        makeQuestion('volume', '你的最小起订量是多少？', [
          { label: '100 件以内' },
          { label: '300–500 件' },
          { label: '1,000 件以上' },
        ]),
      ],
    };
  }
  return {
    ...common,
    message: '你想先开发哪个市场？',
    questions: [makeQuestion('market', '你想先开发哪个市场？', MARKET_CHOICES)],
    // The client shows a single question as a plain choice only if its options are here too.
    options: MARKET_CHOICES.map(({ label }) => ({ label, value: label })),
  };
}

/** Asks a question before searching. */
export const askForDetails: AnswerScript = (reply, input) => {
  reply
    .step('理解需求', ['信息还不够具体'])
    .note('需要你补充信息\n<interrupt index=0 />\n')
    .ask(questionFor(input));
  return {};
};
