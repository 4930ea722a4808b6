import { englishQuestionId } from '../../trade/english-names';
import { findGoodsIn } from '../../trade/find-goods';
import { englishName, UNNAMED } from '../../trade/goods';
import { Reply } from '../answer/reply';
import { findTopic } from './company';
import type { AnswerScript, ScriptInput } from './script';
import type { Wish } from './understand';

export interface Work {
  /** The text of its button. */
  label: string;
  script: AnswerScript;
  /** The script itself asks for approval before it spends points. */
  asksItself?: boolean;
}

/** The value of the option that starts nothing. */
export const DECLINED = 'none';

/** What a script would do and charge, found by running it without sending its answer. */
function preview({ label, script, asksItself }: Work, input: ScriptInput) {
  const draft = new Reply(0, 0, input.time);
  script(draft, input);
  const frames = draft.frames.map(({ data }) => data);
  const { total_points = 0 } = (frames.find(({ type }) => type === 'credit')?.v ?? {}) as {
    total_points?: string | number;
  };
  const { title } = (frames.find(({ type }) => type === 'chat_card')?.v ?? {}) as { title?: string };
  const count = draft.frames.find(({ outcome }) => outcome?.items)?.outcome?.items;
  return {
    label: title ? `找 ${count} 家${title}` : label,
    credit: asksItself ? 0 : Number(total_points),
  };
}

/** Work that names goods in English. */
const IN_ENGLISH = new Set<Wish>(['buyers', 'mail', 'reply', 'plan']);

/** Runs the work. Before, it asks for the English name of the goods if nobody has told it yet. */
export const start =
  (work: Record<Wish, Work>, wish: Wish): AnswerScript =>
  (reply, input) => {
    const named = wish === 'buyers' ? findGoodsIn(input.text) : undefined;
    const product = named ?? findTopic(input).product;
    if (!IN_ENGLISH.has(wish) || input.search || englishName(product, input.trade.named) !== UNNAMED)
      return work[wish].script(reply, input);
    reply.step('理解需求').ask({
      approval_scope: 'ask_user_question',
      approval_id: englishQuestionId(wish, product.name),
      message: `“${product.name}”的英文怎么写？查进口记录和写邮件都要用，只问这一次。`,
      allow_text_input: true,
      options: [{ label: `不知道，先写 ${UNNAMED}`, value: UNNAMED, credit: 0 }],
    });
    return {};
  };

/**
 * Starts the work if the text clearly asks for it and it is free. Otherwise the work is offered with its price, so that a
 * misunderstanding costs nothing.
 */
export const offer =
  (work: Record<Wish, Work>, wishes: Wish[]): AnswerScript =>
  (reply, input) => {
    const options = wishes.map((wish) => ({ value: wish, ...preview(work[wish], input) }));
    const [only] = options;
    if (only && options.length === 1 && !only.credit) return start(work, only.value)(reply, input);
    reply.step('理解需求').ask({
      approval_scope: 'ask_user_question',
      message:
        options.length > 1
          ? '你想让我做哪一件？也可以换个说法告诉我。'
          : `${only?.label}，最多消耗 ${only?.credit} 小鱼干。要开始吗？要改的地方可以直接写，例如“换成西班牙”。`,
      allow_text_input: true,
      options: [
        ...options.map((option) => (options.length > 1 ? option : { ...option, label: '开始' })),
        { label: '先不用', value: DECLINED, credit: 0 },
      ],
    });
    return {};
  };
