import { inventCustoms } from '../../prospects/invent';
import { conclude, factsAbout, recordsLastYear, topicOf } from './company-facts';
import type { Work } from './script';

/** Number of records in two years, sent if the user asks for all. */
const ALL_RECORDS = 500;

/** Sends a company's customs records in several rounds and summarises them. */
export const customs: Work = {
  label: '查海关数据',
  words: /海关|腾道|提单/,
  needs: 'company',
  script(reply, input) {
    const { text, time } = input;
    const topic = topicOf(input);
    const name = topic.company.display_name;
    const [months, records] = text.includes('全部')
      ? [24, inventCustoms({ ...topic, count: ALL_RECORDS, time, every: 720 / ALL_RECORDS })]
      : [12, recordsLastYear(topic, time)];
    reply.step('查询海关数据', [`公司：${name}`, `时间范围：近 ${months} 个月`]);
    const perRound = Math.ceil(records.length / 3);
    for (let from = 0; from < records.length; from += perRound)
      reply.customs(name, records.slice(from, from + perRound));
    conclude(reply, '海关数据', factsAbout(topic, time, months, records)).chargePoints([
      { title: '海关数据', points: 6 },
    ]);
    return { intent: ['customs'], kb_used: false };
  },
};
