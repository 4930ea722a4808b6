import { englishName, type Product } from '../../trade/goods';
import type { MailReply } from '../records';
import { fill, readSentence, type Sentence } from './sentence';

interface ReplyTemplate {
  lines: Sentence[];
  /** The assistant's analysis, in Chinese. */
  intent: string;
  summary: string;
  requirements: string[];
  next: string;
}

/**
 * The buyers' replies, in turn, separated by empty lines. The first line is the assistant's analysis: intent, summary,
 * requirements and next step. Each other line is a sentence with its translation.
 */
const REPLIES: readonly ReplyTemplate[] = `
询问价格与样品|对方对{goods}感兴趣，想先了解 500 件的价格、交期和样品。|500 件{goods}的单价、交期、两款样品|先确认样品收件地址，再发一份三档报价。
Thanks for reaching out. = 谢谢你的来信。
Could you tell me your price for 500 pieces of your {goods} and the lead time? = 请告诉我 500 件{goods}的价格和交期。
We would also like to see two samples first. = 我们也想先看两款样品。

索要目录与报价单|对方这个月定下一季的采购计划，想要{goods}的目录和报价单。|{goods}目录、报价单|今天就发目录和报价单，并问清下单时间。
We are planning our purchases for next season this month. = 我们这个月在定下一季的采购计划。
Please send me your catalogue and price list for {goods}. = 请把{goods}的目录和报价单发给我。

询问认证|对方只采购有检测报告的{goods}，想知道你有哪些证书、由谁出具。|证书清单、出具机构|发送现有证书的扫描件；还没有的，说明办理时间。
We can only buy {goods} with valid test reports. = 我们只能采购有有效检测报告的{goods}。
Which certificates do you have, and who issued them? = 你们有哪些证书，是哪家机构出具的？

询问起订量|对方公司不大，想从试单开始，问{goods}的起订量和能否混装。|起订量、能否混装|给出试单的最小数量，并推荐两三款一起装。
We are a small company and would like to start with a trial order. = 我们公司不大，想先下一个试单。
What is your minimum order for {goods}, and can we mix models? = {goods}的起订量是多少，可以混装不同款式吗？

询问付款方式|对方觉得{goods}合适，希望预付 30%，其余 70% 见单据付款。|预付 30%，70% 见单据付款|确认能否接受这个付款方式，再附上形式发票。
Your {goods} could fit our range. = 你们的{goods}可能适合我们的产品线。
We usually pay 30 % in advance and 70 % against documents. = 我们通常预付 30%，其余 70% 见单据付款。
Is that possible for you? = 你们可以接受吗？

已有供应商|对方已有{goods}供应商，想知道你比现在的供应商好在哪里。|与现有供应商的区别|只说一两个能证明的优势，再提议寄样对比。
We already have a supplier for {goods} and are satisfied. = 我们已经有{goods}的供应商，合作得很满意。
Tell me what you do better, then we can talk. = 告诉我你们好在哪里，我们再谈。

询问贴牌定制|对方需要约 1,000 件{goods}，要印自己的标志、用自己的包装。|印标志、定制包装、约 1,000 件|索要标志文件，报出制版费和打样时间。
Can you print our logo on the {goods} and pack them in our own boxes? = 你们能在{goods}上印我们的标志，并用我们自己的包装盒吗？
We need about 1,000 pieces. = 我们大约需要 1,000 件。

已转给同事|对方不负责{goods}，已经把邮件转给采购经理。||道谢，并问采购经理的姓名和邮箱。
I am not in charge of {goods}. = 我不负责{goods}。
I have forwarded your mail to our purchasing manager, who will write to you if it is of interest. = 我已经把你的邮件转给采购经理，如果感兴趣，他会联系你。

过一段时间再联系|对方这一季的{goods}已经采购完，请你三个月后再联系。|三个月后再联系|回信道谢，记下三个月后的日期。
We have already bought our {goods} for this season. = 这一季的{goods}我们已经采购完了。
Please write to me again in three months. = 请三个月后再联系我。

比较价格|对方拿到的同类{goods}报价大约低 15%，想要 1,000 件的最低价。|1,000 件的最低价|先核对两份报价的材质和包装是否相同，再按数量给阶梯价。
Another factory offers me similar {goods} for about 15 % less. = 另一家工厂给我的同类{goods}报价大约低 15%。
What is your best price for 1,000 pieces? = 1,000 件的最低价是多少？

希望通话|对方对{goods}有几个问题，希望周二或周四下午通话。|周二或周四下午通话|确认一个时间，注明双方时区。
I have some questions about your {goods}. = 关于你们的{goods}，我有几个问题。
Could we have a short call on Tuesday or Thursday afternoon? = 周二或周四下午方便简短通个电话吗？

询问到港价格|对方想知道 300 件{goods}的 FOB 和 CIF 价格。|300 件的 FOB 价、300 件的 CIF 价|问清目的港，算好运费后一起报价。
What would 300 pieces of your {goods} cost, delivered to our port? = 300 件{goods}运到我们的港口，一共要多少钱？
Please quote both FOB and CIF. = 请同时报 FOB 和 CIF 价格。`
  .trim()
  .split('\n\n')
  .map((text) => {
    const [insight = '', ...lines] = text.split('\n');
    const [intent = '', summary = '', requirements = '', next = ''] = insight.split('|');
    return {
      lines: lines.map(readSentence),
      intent,
      summary,
      requirements: requirements.split('、').filter(Boolean),
      next,
    };
  });
export const REPLY_SENTENCES: readonly Sentence[] = REPLIES.flatMap(({ lines }) => lines);

/** The text of the buyer's reply with this number, and the assistant's analysis. */
export function writeReply(
  number: number,
  name: string,
  goods: Product,
): Pick<MailReply, 'text' | 'insight'> {
  const { lines, intent, summary, requirements, next } = REPLIES[number % REPLIES.length] ?? REPLIES[0]!;
  const text = lines.map(([english]) => fill(english, { goods: englishName(goods) })).join(' ');
  const inChinese = (words: string) => fill(words, { goods: goods.name });
  return {
    text: `Hello,\n\n${text}\n\nKind regards\n${name || 'Purchasing Team'}`,
    insight: {
      intent_label: intent,
      summary: inChinese(summary),
      requirements: requirements.map(inChinese),
      next_suggestion: inChinese(next),
    },
  };
}
