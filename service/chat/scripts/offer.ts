import { englishQuestionId, isOwnQuestion, lacksEnglishName } from '../../trade/english-names';
import { UNNAMED, type Product } from '../../trade/goods';
import { contentOf } from '../../edit-requests/read-request';
import { COMPLETED } from '../../outreach/texts/quoted-mail';
import { isCategory } from '../../trade/offer';
import { POINTS_PER_COMPANY } from '../../agents/prices';
import { Reply } from '../answer/reply';
import { findOffer, findTopic, marketAndGoods, isCompanyKnown } from './company';
import { uncheckedDemands } from './demands';
import { ASK_FOR_GOODS, readSearch } from './search';
import type { ChatInterrupt, InterruptQuestion } from '@/conversation/types';
import type { AnswerScript, ScriptInput } from './script';

export interface Work {
  /** The text of its button. */
  label: string;
  script: AnswerScript;
  /** The work is about one company, or about the companies of a list. */
  needs?: 'company' | 'companies';
}

/** The value of the option that starts nothing. */
export const DECLINED = 'none';

/** Whether the user has not said which companies he means. */
export const lacksCompany = ({ needs }: Work, input: ScriptInput): boolean =>
  needs !== undefined && !isCompanyKnown(input) && !(needs === 'companies' && input.companies.length);

/** What a script would do and charge at once, found by running it without sending its answer. */
export function preview({ label, script, needs }: Work, input: ScriptInput) {
  const draft = new Reply(0, 0, input.time);
  const { untranslated = [] } = script(draft, input);
  const found = (type: string) => draft.frames.find(({ data }) => data.type === type)?.data;
  const { title, total_points, report_name } = {
    ...(found('chat_card')?.v as object | undefined),
    ...(found('credit')?.v as object | undefined),
    ...(found('rc_done') as object | undefined),
  } as { title?: string; total_points?: string; report_name?: string };
  const count = draft.frames.find(({ outcome }) => outcome?.items)?.outcome?.items;
  const about = needs === 'company' ? findTopic(input).company.display_name : report_name;
  return {
    label: found('chat_card') ? `找 ${count} 家${title}` : about ? `${label}：${about}` : label,
    credit: Number(total_points ?? 0),
    untranslated,
  };
}

/** What the user has not been asked before: the English of what a mail should say, and names for its signature. */
const openQuestions = (untranslated: readonly string[], { askedInEnglish = [] }: ScriptInput): string[] =>
  [...new Set(untranslated.map(contentOf))].filter((one) => !askedInEnglish.includes(one));
/** The field of a form for a name, or for the English of a sentence. */
export const fieldFor = (id: string): InterruptQuestion => ({
  id,
  question: isOwnQuestion(id) ? id : `“${id}”用英文怎么说？写完整的一句，不填就先不写`,
});
const askInEnglish = (reply: Reply, work: string, questions: readonly string[]) =>
  reply.askInForm(englishQuestionId(work), questions.map(fieldFor));

/** A script that first asks for the English of what a mail should say. */
export const askingForSentences =
  (work: string, script: AnswerScript): AnswerScript =>
  (reply, input) => {
    const questions = openQuestions(script(new Reply(0, 0, input.time), input).untranslated ?? [], input);
    if (!questions.length) return script(reply, input);
    askInEnglish(reply.step('理解需求', ['先补上邮件里要用的英文']), work, questions);
    return {};
  };

/** Whether the questions stand below a mail: without names for its signature, there is none. */
const isBelow = (work: string, questions: readonly string[]): boolean =>
  /^(?:mail|plan)$/.test(work) && !questions.some(isOwnQuestion);
/** Writes a mail again, with what the user has entered below it. */
export const completeMail =
  (name: string, work: Work, entered: Readonly<Record<string, string>>): AnswerScript =>
  (reply, input) => {
    if (!isBelow(name, Object.keys(entered))) return offer(name, work)(reply, input);
    if (Object.values(entered).some(Boolean)) return work.script(reply.say(`\n\n${COMPLETED}\n\n`), input);
    reply.endSteps().say('\n\n好，就用上面的版本。');
    return {};
  };

/** The goods whose English name some work needs. */
function goodsInEnglish(name: string, input: ScriptInput): Product | undefined {
  const { agentSearch, trade } = input;
  // A buyer's mail may be about anything.
  if (name === 'reply') return trade.isExample ? undefined : trade.goods[0];
  if (agentSearch || (name !== 'buyers' && name !== 'mail')) return undefined;
  return name === 'buyers' ? readSearch(input)?.product : findOffer(input).product;
}

export type Option = NonNullable<ChatInterrupt['options']>[number];
/**
 * Runs work that costs no more than the price on the button that the user has pressed, and offers other work with its price, next to
 * `suggestions`. Scripts with an approval of their own always run: they charge at once only if the user has approved that for today
 * and has enough points.
 */
export const offer =
  (name: string, work: Work, acceptedPrice = 0, suggestions: readonly Option[] = []): AnswerScript =>
  (reply, input) => {
    if (lacksCompany(work, input)) {
      reply
        .step('理解需求')
        .endSteps()
        .say(
          '说的是哪一家公司？把名字发给我，例如“对 Nordwind Handels GmbH 做背调”。还没有目标的话，先让我找几家客户：说出产品和国家就行。',
        );
      return {};
    }
    const common = { approval_scope: 'ask_user_question', allow_text_input: true };
    const goods = goodsInEnglish(name, input);
    const subject = name === 'report' ? marketAndGoods(input).product : goods;
    if (input.trade.isExample && subject === input.trade.goods[0]) {
      reply.step('理解需求').endSteps().say(ASK_FOR_GOODS);
      return {};
    }
    // Buyers of a category, such as "亚洲食品", are offered the user's own goods.
    const isOwn = goods && (name !== 'buyers' || input.trade.isExample || !isCategory(goods.name));
    if (isOwn && lacksEnglishName(goods, input.trade.englishNames)) {
      reply.step('理解需求').ask({
        ...common,
        approval_id: englishQuestionId(name, goods.name),
        message: `“${goods.name}”的英文怎么写？查进口记录和写邮件都要用，只问这一次。`,
        options: [{ label: `不知道，先写 ${UNNAMED}`, value: UNNAMED, credit: 0 }],
      });
      return {};
    }
    const { label, credit, untranslated } = preview(work, input);
    const questions = openQuestions(untranslated, input);
    if (questions.length) {
      // The user reads a mail sooner than he can say the rest in English.
      const result = isBelow(name, questions) ? work.script(reply, input) : {};
      askInEnglish(reply, name, questions);
      return result;
    }
    const asking = { ...input, rememberedChoices: {} };
    const hasOwnApproval = preview(work, asking).credit === 0;
    if (credit <= acceptedPrice || hasOwnApproval)
      return work.script(reply, credit > (input.points ?? Infinity) ? asking : input);
    const search = name === 'buyers' ? readSearch(input) : undefined;
    const notes = search && [
      credit < search.count * POINTS_PER_COMPANY.withoutContacts && '现在的余额只够这些。',
      search.hasOwnTrade && `只挑会买${search.product.name}的。`,
      search.isReachable && '只找有采购联系人和邮箱的。',
      ...input.requests
        .filter((text) => input.text.includes(text))
        .flatMap(uncheckedDemands)
        .filter((demand) => !demand.includes(search.product.name))
        .map((demand) => `“${demand}”要找到后才能核对。`),
      '要改的地方可以直接写，例如“换成西班牙”。',
    ];
    reply.step('理解需求').ask({
      ...common,
      message: `${label}，最多消耗 ${credit} 小鱼干。要开始吗？${(notes || []).filter(Boolean).join('')}`,
      options: [
        { value: name, label: '开始', credit },
        { value: DECLINED, label: '先不用', credit: 0 },
        ...suggestions,
      ],
    });
    return {};
  };
