import { ACQUISITION_AGENT, type AgentCreateRequest } from './record';

/** What describes the customers of a new audience. */
export interface AudienceDraft {
  name: string;
  product: string;
  sellingPoints?: string;
  countries: readonly string[];
  companyTypes: string[];
  headcountRanges?: string[];
  extraDescription?: string;
  priorityRules?: { p1?: string; p2?: string; p3?: string };
  targetTitles?: readonly string[];
  contactPolicyEnabled?: boolean;
}

/** The fields that have something in them; nothing when none has. */
function written<Fields extends Record<string, string | readonly string[] | undefined>>(
  fields: Fields,
): Partial<Fields> | undefined {
  const kept = Object.entries(fields).flatMap(([name, value]) => {
    const tidy = typeof value === 'string' ? value.trim() : value;
    return tidy?.length ? [[name, tidy]] : [];
  });
  return kept.length ? (Object.fromEntries(kept) as Partial<Fields>) : undefined;
}

/** An audience keeps its product, markets and kinds of companies for good. */
export function audienceRequest(input: AudienceDraft): AgentCreateRequest {
  const { p1, p2, p3 } = input.priorityRules ?? {};
  const priority = written({ p1, p2, p3 });
  const titles = written({ target_titles: input.targetTitles?.map((title) => title.trim()).filter(Boolean) });
  return {
    agent_type: ACQUISITION_AGENT,
    name: input.name.trim(),
    description: '',
    avatar_url: null,
    audience_locked: true,
    prompt_slots: {
      seller: { main_products: input.product.trim(), ...written({ selling_points: input.sellingPoints }) },
      icp: {
        countries: input.countries.join('、'),
        company_types: input.companyTypes,
        ...written({ headcount_ranges: input.headcountRanges, extra_description: input.extraDescription }),
      },
      ...(priority ? { priority } : {}),
      contact_policy: { enabled: input.contactPolicyEnabled !== false, ...titles },
    },
  };
}
