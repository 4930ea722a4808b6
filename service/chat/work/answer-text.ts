import { Reply } from '../answer/reply';
import { afterCheckApproval } from './background-check';
import { afterContactsApproval } from './contacts';
import { askForDetails } from './details';
import { describeSearch } from './find-buyers';
import type { AnsweredInput, AnswerScript, ScriptInput, Work } from './script';
import { findWork, isWork, WORKS, workOf, type WorkName } from './works';

/** The value of the option that starts nothing. */
const DECLINED = 'none';

const isPossible = ({ needs }: Work, { companies, mails }: ScriptInput): boolean =>
  needs === 'company' ? companies.length > 0 : needs !== 'mail' || mails !== undefined;

/** The points that a script would charge at once, found by running it without sending its answer. */
function priceOf({ script }: Work, input: ScriptInput): number {
  const draft = new Reply(0, 0, input.time);
  // Work with an approval of its own charges at once only if the user has asked for that.
  script(draft, { ...input, newId: () => 0, rememberedChoices: {} });
  const charges = draft.frames.flatMap(({ outcome }) => outcome?.points ?? []);
  return charges.reduce((sum, { points }) => sum + points, 0);
}

/** What the button of an offer starts: "找 5 家德国灯具进口商", "查海关数据：Muster GmbH". */
function describe(name: WorkName, input: ScriptInput): string {
  const { label, needs } = workOf(name);
  if (name === 'buyers') return describeSearch(input);
  return needs === 'company' ? `${label}：${input.companies[0]?.display_name}` : label;
}

/** Runs work that costs no more than the price on the button that the user has pressed. Other work is offered with its price. */
const offer =
  (name: WorkName, acceptedPrice = 0): AnswerScript =>
  (reply, input) => {
    const work = workOf(name);
    if (!isPossible(work, input)) {
      reply.endSteps().say('说的是哪一家公司？请写出它的英文名，或者在「客户」里打开它，点「追问」。');
      return {};
    }
    if (work.usesTrade && input.trade.isUnknown && !input.agentSearch) {
      askForDetails(reply, name);
      return {};
    }
    const credit = priceOf(work, input);
    // A search can find companies that cost more than those of the first run.
    if (credit <= acceptedPrice)
      return work.script(reply, credit ? { ...input, points: acceptedPrice } : input);
    reply.step('理解需求').ask({
      approval_scope: 'ask_user_question',
      allow_text_input: true,
      message: `${describe(name, input)}，最多消耗 ${credit} 小鱼干。要开始吗？`,
      options: [
        { value: name, label: '开始', credit },
        { value: DECLINED, label: '先不用', credit: 0 },
      ],
    });
    return {};
  };

/** Says that the stand-in cannot answer, and shows what it can do as buttons with their prices. */
const showAbilities: AnswerScript = (reply, input) => {
  const shown = (Object.keys(WORKS) as WorkName[]).filter(
    (name) => workOf(name).example && isPossible(workOf(name), input),
  );
  reply
    .endSteps()
    .say(
      '这里是本地演示，没有接入真正的助手，不能自由回答。点下面的按钮，可以看它会做什么；也可以直接说，例如“帮我找 5 家德国的进口商”。',
    )
    .ask({
      approval_scope: 'ask_user_question',
      allow_text_input: false,
      message: '要试哪一个？',
      options: shown.map((name) => ({
        value: name,
        label: workOf(name).label,
        credit: priceOf(workOf(name), input),
      })),
    });
  return { intent: ['general'] };
};

/** Answers a text as the work that it asks for. What the user has said last counts most. */
export const answerText: AnswerScript = (reply, input) => {
  const name = input.said.map(findWork).find((one) => one && (workOf(one).needs !== 'mail' || input.mails));
  return (name ? offer(name) : showAbilities)(reply, input);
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
  return (interrupt.questions ? offer('buyers') : answerText)(reply, input);
};

/** The script that continues after the user answered the question. */
export const continueScript = (approval_scope?: string): AnswerScript<AnsweredInput> =>
  approval_scope === 'paid_tools_batch'
    ? afterCheckApproval
    : approval_scope === 'hunter_contacts_batch'
      ? afterContactsApproval
      : afterQuestion;
