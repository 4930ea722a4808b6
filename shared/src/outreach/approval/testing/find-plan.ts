import type { World } from '../../../../../service/core/world';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { reviewsOf } from '../../../../../service/outreach/pool/reviews';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import { getOutreachPool } from '../../calls/pool';
import type { OutreachPlanCard } from '../../model/plan';

const AGENT = 21;

/** A plan with at least `minSteps` steps, as loaded by the board. */
export async function findPlan(
  minSteps: number,
  { kind = 'step', agentId = AGENT } = {},
): Promise<OutreachPlanCard> {
  const { data } = await getOutreachPool(agentId, { page_size: 200 });
  const plans = (data as { items: { plan?: OutreachPlanCard | null }[] }).items.map(({ plan }) => plan);
  return plans.find((plan) => plan?.kind === kind && (plan.steps?.length ?? 0) >= minSteps)!;
}
/** The plan after reloading the board. */
export async function reloadPlan({
  company_basic_id,
}: Pick<OutreachPlanCard, 'company_basic_id'>): Promise<OutreachPlanCard> {
  const { data } = await getOutreachPoolMemberDetail(AGENT, company_basic_id!);
  return (data as { plan: OutreachPlanCard }).plan;
}

/** The company of a plan, as stored by the service. */
export const storedMember = (world: World, card: OutreachPlanCard) =>
  poolOf(world, AGENT).find(({ company_basic_id: id }) => id === card.company_basic_id)!;
export const storedSteps = (world: World, card: OutreachPlanCard) => storedMember(world, card).plan!.steps;

/** Approves all mails of a company at the service. Returns its plan as loaded by the board. */
export async function findApprovedPlan(world: World): Promise<OutreachPlanCard> {
  const { company_basic_id, plan } = poolOf(world, AGENT).find(
    (member) => member.plan?.kind === 'step' && !reviewsOf(world, member).length,
  )!;
  for (const step of plan!.steps) Object.assign(step, { status: 'PENDING', is_approved: true });
  return reloadPlan({ company_basic_id });
}
