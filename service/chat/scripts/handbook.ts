import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import { marketAndGoods } from './company';
import type { AnswerScript } from './script';

/** Twelve subjects, each with an introduction and four chapters: sixty sections, for testing long reports. */
const SUBJECTS =
  '市场规模 进口结构 批发渠道 连锁零售 工程项目 线上销售 价格与利润 认证与标签 物流与清关 付款与信用 竞争对手 进入计划'.split(
    ' ',
  );
const CHAPTERS = ['现状', '数据', '风险', '小结'];

const table = (subject: string, at: number) =>
  Array.from(
    { length: 3 + (at % 5) },
    (_, row) => `| ${subject}指标 ${row + 1} | ${12 + at * 7}.2 | ${15 + at * 7}.8 | +${(at + row) % 9}% |`,
  ).join('\n');

function chapterText(subject: string, name: string, at: number, { cities, port }: Market): string {
  const opening = `${cities[at % cities.length]} 一带的买家最先反映${subject}的变化，${port} 港的到港节奏大约晚六周。`;
  if (name === '数据')
    return `${opening}\n\n| 指标 | 去年 | 今年 | 变化 |\n| --- | ---: | ---: | ---: |\n${table(subject, at)}`;
  if (name === '风险')
    return `> ### 提示\n>\n> ${subject}方面的数字每季度更新一次，引用前请核对日期。\n\n- **时间**：旺季前 12 周没有定下来的事，当年多半做不成。\n- **依赖**：前两家客户占比过高时，先谈第三家再谈涨价。`;
  // Paragraphs of very different length, so that the height of hidden chapters cannot be estimated.
  return Array.from({ length: 1 + ((at * 5) % 7) }, () => opening).join('\n\n');
}

const handbookName = (market: Market, product: Product): string => `${market.name}${product.name}市场全书`;

/** A report of sixty sections, with headings inside quotes and an underlined title. */
export function handbook(market: Market, product: Product): string {
  const chapters = SUBJECTS.flatMap((subject, subjectIndex) => [
    `## ${subjectIndex + 1}. ${subject}\n\n${market.name}${product.name}的${subject}，按采购顺序说明。`,
    ...CHAPTERS.map(
      (name, index) => `### ${name}\n\n${chapterText(subject, name, subjectIndex * 4 + index, market)}`,
    ),
  ]);
  return `${handbookName(market, product)}\n---\n\n${chapters.join('\n\n')}\n`;
}

export const writeHandbook: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const key = `reports/${input.user_id}/handbook--${market.code}-${input.newId('report')}.md`;
  reply
    .step('收集市场数据', [`目标市场：${market.name}`])
    .endSteps()
    .report(key, handbookName(market, product), handbook(market, product))
    .say('全书已写好，共六十章，可以按目录查阅。')
    .chargePoints([{ title: '市场报告', points: 30 }]);
  return { intent: ['report'], kb_used: true };
};

/** A long report without headings, under a very long name. */
export const writePlainReport: AnswerScript = (reply, input) => {
  const name =
    '拜访记录整理：法兰克福照明展期间与二十三家批发商、四家连锁总部和两家工程公司的谈话要点以及后续安排';
  const lines = Array.from({ length: 14 }, (_, at) => `第 ${at + 1} 家：对交期满意，希望先看到认证文件。`);
  reply
    .endSteps()
    .report(`reports/${input.user_id}/visits-${input.newId('report')}.md`, name, lines.join('\n\n'))
    .say('记录已整理成一份报告，没有分章。');
  return { intent: ['report'] };
};
