import { runOfAnswer } from '../../agents/run-records';
import { agentOfChat } from '../../agents/runs';
import { recallCheck } from '../../background-check/prospect';
import { addFreeChecksUsed } from '../../background-check/quota';
import { merge, type World } from '../../core';
import { bookPoints } from '../../credit/ledger';
import { OPERATIONS } from '../../credit/operations';
import { addReport } from '../../files/seed';
import { revisePlan } from '../../outreach/pool/revise-plan';
import type { ProspectCompany } from '../../prospects/records';
import { companies, companiesOf } from '../../prospects/seed';
import type { ChatRecord, Outcome } from '../records';

/** Marks the companies of a list that is searched again as results of an earlier round. */
function markEarlierRound(world: World, user_id: string, list: number): void {
  for (const { chat_card_ids, earlier_round_card_ids } of companiesOf(world, user_id))
    if (chat_card_ids.includes(list) && !earlier_round_card_ids.includes(list))
      earlier_round_card_ids.push(list);
}

/** Adds a company that was found, or its new data to the existing record. */
function addCompany(world: World, chat: ChatRecord, company: ProspectCompany): void {
  const existing = companiesOf(world, chat.user_id).find(({ id }) => id === company.id);
  const newLists = company.chat_card_ids.filter((id) => !existing?.chat_card_ids.includes(id));
  if (existing) {
    existing.chat_card_ids = [...existing.chat_card_ids, ...newLists];
    existing.has_background_check ||= company.has_background_check;
    existing.company_empty ||= company.company_empty;
    if (!existing.trade_presence.length) existing.trade_presence = company.trade_presence;
    if (!existing.key_contact.length) existing.key_contact = company.key_contact;
  } else {
    world.get(companies).push(company);
    recallCheck(world, company);
  }
  if (newLists.length) chat.prospect_company_count += 1;
}

/** Books the points of an answer as one entry. Returns whether there were any. */
function chargePoints(world: World, chat: ChatRecord, { points = [], items }: Outcome): boolean {
  const [first] = points;
  const total = points.reduce((sum, detail) => sum + detail.points, 0);
  if (!first || !total) return false;
  bookPoints(world, {
    user_id: chat.user_id,
    operation: first.title,
    points: -total,
    chat_id: chat.id,
    ...(items === undefined ? {} : { item_count: items }),
    details: points.map((detail) => ({ ...detail, ...OPERATIONS[detail.title] })),
  });
  return true;
}

/** Applies what an answer changes outside of its message. */
export function applyOutcome(world: World, chat: ChatRecord, messageId: number, outcome: Outcome): void {
  const {
    companies: foundCompanies = [],
    round,
    report,
    revisions = [],
    freeChecks,
    agentCountries,
  } = outcome;
  for (const revision of revisions) revisePlan(world, revision);
  const agent = agentCountries && agentOfChat(world, chat);
  if (agent) agent.prompt_slots = merge(agent.prompt_slots, { icp: { countries: agentCountries } });
  if (round) markEarlierRound(world, chat.user_id, round);
  for (const company of foundCompanies) addCompany(world, chat, company);
  const run = runOfAnswer(world, messageId);
  run?.companies.push(...foundCompanies.map(({ id }) => id));
  if (report) {
    addReport(world, chat, report);
    chat.report_count += 1;
  }
  const isCharged = chargePoints(world, chat, outcome);
  if (run && isCharged) run.is_charged = true;
  if (freeChecks) addFreeChecksUsed(world, chat.user_id, freeChecks);
}
