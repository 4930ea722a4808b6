import { contactPolicyAcceptsEmail, isContactPolicyEnabled } from './contact-policy';
import { DEFAULT_TARGET_LEAD_COUNT } from './options';
import type { AgentPromptSlots } from './record';

export const AGENT_POINTS_PER_LEAD_WITH_EMAIL = 50;
export const AGENT_POINTS_PER_LEAD_WITHOUT_EMAIL = 20;
/** Points per company for the search for key contacts. */
export const CONTACTS_SURCHARGE = AGENT_POINTS_PER_LEAD_WITH_EMAIL - AGENT_POINTS_PER_LEAD_WITHOUT_EMAIL;

/** The page about prices on the product's web site. */
export const AGENT_PRICING_URL = '/blog/ji-fen-kou-chu-ji-suan-fang-shi/';

interface AgentRunEstimate {
  leadCount: number;
  perLeadPoints: number;
  totalPoints: number;
  text: string;
}

/** The maximum cost of one run. */
export function buildAgentRunEstimate(
  slots: AgentPromptSlots,
  { free = false }: { free?: boolean } = {},
): AgentRunEstimate {
  const leadCount = slots.run?.target_lead_count ?? DEFAULT_TARGET_LEAD_COUNT;
  // An audience has no channel setting, but its contacts are still searched and charged.
  const isAnyChannel = !slots.contact_policy?.accepted_channels?.length;
  const findsEmail = isContactPolicyEnabled(slots) && (isAnyChannel || contactPolicyAcceptsEmail(slots));
  const perLeadPoints = findsEmail ? AGENT_POINTS_PER_LEAD_WITH_EMAIL : AGENT_POINTS_PER_LEAD_WITHOUT_EMAIL;
  const totalPoints = leadCount * perLeadPoints;
  const price = free ? '公测阶段限时免费' : `每家 ${perLeadPoints} 小鱼干，合计 ${totalPoints} 小鱼干`;
  return { leadCount, perLeadPoints, totalPoints, text: `每次找 ${leadCount} 家 · ${price}` };
}
export const calculateEstimatedAgentRunConsumption = (slots: AgentPromptSlots): number =>
  buildAgentRunEstimate(slots).totalPoints;
