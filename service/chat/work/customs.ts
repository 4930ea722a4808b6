import { conclude, factsAbout, recordsLastYear, topicOf } from './company-facts';
import type { Work } from './script';

/** Sends a company's customs records in several rounds and summarises them. */
export const customs: Work = {
  label: '查海关数据',
  words: /海关|腾道|提单/,
  needs: 'company',
  script(reply, input) {
    const topic = topicOf(input);
    const name = topic.company.display_name;
    const records = recordsLastYear(topic, input.time);
    reply.step('查询海关数据', [`公司：${name}`, '时间范围：近 12 个月']);
    const perRound = Math.ceil(records.length / 3);
    for (let from = 0; from < records.length; from += perRound)
      reply.customs(name, records.slice(from, from + perRound));
    conclude(reply, '海关数据', factsAbout(topic, input.time)).chargePoints([
      { title: '海关数据', points: 6 },
    ]);
    return { intent: ['customs'], kb_used: false };
  },
};
