import { Reply } from '../answer/reply';
import { afterCheckApproval } from './background-check';
import { afterContactsApproval } from './contacts';
import { askForDetails, knownDetails, lacksDetails } from './details';
import { DECLINED, introduce } from './introduce';
import type { AnsweredInput, AnswerScript, Offer, ScriptInput, Work } from './script';
import { findWork, isWork, workOf, type WorkName } from './works';

/** The points that a script would charge at once, found by running it without sending its answer. */
function priceOf({ script }: Work, input: ScriptInput): number {
  const draft = new Reply(0, 0, input.time);
  // Work with an approval of its own charges at once only if the user has asked for that.
  script(draft, { ...input, newId: () => 0, rememberedChoices: {} });
  const charges = draft.frames.flatMap(({ outcome }) => outcome?.points ?? []);
  return charges.reduce((sum, { points }) => sum + points, 0);
}

const describe = ({ label, needs }: Work, { companies: [company] }: ScriptInput): Offer => ({
  subject: needs === 'company' ? `${label}：${company?.display_name}` : label,
  action: label,
});

/** Runs work that costs no more than the price on the button that the user has pressed. Other work is offered with its price. */
const offer =
  (name: WorkName, acceptedPrice = 0): AnswerScript =>
  (reply, input) => {
    const work = workOf(name);
    if (work.needs === 'company' && !input.companies.length) {
      reply.step('理解需求').askInSteps('需要你补充信息', {
        approval_scope: 'ask_user_question',
        allow_text_input: true,
        approval_id: name,
        questions: [{ id: 'company', question: '说的是哪一家公司？请写英文全名，例如：Muster GmbH' }],
      });
      return {};
    }
    if (work.usesTrade && lacksDetails(input)) {
      askForDetails(reply, name, knownDetails(input.text, input.trade));
      return {};
    }
    const price = priceOf(work, input);
    if (price <= acceptedPrice)
      return work.script(reply, price ? { ...input, points: acceptedPrice } : input);
    const { subject, action, credit = price } = work.describe?.(input) ?? describe(work, input);
    reply.step('理解需求').ask({
      approval_scope: 'ask_user_question',
      message: `${subject}。要开始吗？`,
      options: [
        { value: name, label: `开始${action}，最多 ${credit} 小鱼干`, credit },
        { value: DECLINED, label: '先不用', credit: 0 },
      ],
    });
    return {};
  };

/** Answers a text as the work that it asks for. Without a mail, there is nothing to change. */
export const answerText: AnswerScript = (reply, input) => {
  const name = findWork(input.text);
  const isPossible = name && (workOf(name).needs !== 'mail' || input.mails);
  return (isPossible ? offer(name) : introduce)(reply, input);
};

/** Continues after the user has answered the question of an offer or a form. */
const afterQuestion: AnswerScript<AnsweredInput> = (reply, input) => {
  const { interrupt, answer, texts } = input;
  const form = String(interrupt.approval_id).replace('form:', '');
  if (isWork(form)) return offer(form)(reply, input);
  if (isWork(answer.value)) {
    const chosen = interrupt.options?.find(({ value }) => value === answer.value);
    return offer(answer.value, chosen?.credit)(reply, input);
  }
  if (answer.value === DECLINED || !texts.length) {
    reply.endSteps().say('好的，没有开始，也没有消耗小鱼干。');
    return {};
  }
  // All questions about a request are about a search.
  return offer('buyers')(reply, input);
};

/** The script that continues after the user answered the question. */
export const continueScript = (approval_scope?: string): AnswerScript<AnsweredInput> =>
  approval_scope === 'paid_tools_batch'
    ? afterCheckApproval
    : approval_scope === 'hunter_contacts_batch'
      ? afterContactsApproval
      : afterQuestion;
