import type { AgentRecord } from '../../agents/records';
import { DAY, dayOf, defineData, type Call, type World } from '../../core';
import { mails, withoutFuture } from '../mails/mails';
import { MAIL_FILTERS } from '../mails/status';
import { adviceOf } from '../pool/filter';
import { poolOf } from '../pool/members';
import { lastWorkday } from '../work-hours';
import { companyNameOf } from '../pool/reviews';

const TITLES: Record<string, string> = {
  handoff: '客户等你亲自跟进',
  new_in_pool: '新加入触达池',
  continue_outreach: '计划继续触达',
  return_to_sea: '建议退回公海',
};
/** Sections that a user has read, as "user assistant section hash". */
const readSections = defineData('outreach-plan-read', (): string[] => []);

export function markRead({ world, me }: Call, agent: AgentRecord, section_key: string, hash: string): void {
  world.get(readSections).push(`${me} ${agent.id} ${section_key} ${hash}`);
}

/** Figures since the last workday of any of the assistants, the same period that the title shows. */
function metrics(world: World, agents: readonly AgentRecord[], today: string) {
  const day = dayOf(Date.parse(today) - DAY);
  const since = [day, ...agents.map((agent) => lastWorkday(agent, today))].toSorted()[0] ?? day;
  const ids = new Set(agents.map(({ id }) => id));
  const sent = world
    .get(mails)
    .filter(({ agent_id, sent_at }) => ids.has(agent_id) && dayOf(sent_at) >= since && dayOf(sent_at) < today)
    .map((mail) => withoutFuture(world, mail));
  const replied = sent.filter(MAIL_FILTERS.replied);
  return {
    work_date: day,
    prospects_touched: new Set(sent.map(({ company_basic_id }) => company_basic_id)).size,
    purchase_intent: replied.filter(({ replies }) => replies.some(({ insight }) => insight)).length,
    email: { sent: sent.length, read: sent.filter(MAIL_FILTERS.opened).length, replied: replied.length },
    invite: { sent: 0, accepted: 0 },
    linkedin_message: { sent: 0, read: 0, replied: 0 },
    likes: 0,
    comments: 0,
  };
}

/** Each section's count equals the length of the filtered list that it links to. */
function sections({ world, me }: Call, agents: readonly AgentRecord[]) {
  const pool = agents.flatMap(({ id }) => poolOf(world, id));
  const advised = pool.map((member) => ({
    advice: adviceOf(world, member),
    name: companyNameOf(world, member),
  }));
  return Object.entries(TITLES).flatMap(([key, title]) => {
    const company_names = advised.filter(({ advice }) => advice === key).map(({ name }) => name);
    if (!company_names.length) return [];
    const content_hash = `${company_names.length}-${company_names[0]}`;
    const firstNames = company_names.slice(0, 3);
    return [
      {
        key,
        title,
        count: company_names.length,
        unread: agents.some(
          ({ id }) => !world.get(readSections).includes(`${me} ${id} ${key} ${content_hash}`),
        ),
        content_hash,
        summary: `${firstNames.join('、')}${company_names.length > 3 ? ` 等 ${company_names.length} 家` : ''}${
          key === 'handoff' ? '已经回复，等你确认报价和样品。' : '在今天的计划里。'
        }`,
        company_names: firstNames,
      },
    ];
  });
}

/** The daily summary of one or several assistants: yesterday's figures and today's plan. */
export function digestOf(call: Call, agents: readonly AgentRecord[]) {
  const { world } = call;
  const today = dayOf(world.clock.now());
  return {
    work_date: today,
    yesterday_metrics: metrics(world, agents, today),
    today_plan: { work_date: today, sections: sections(call, agents) },
  };
}
