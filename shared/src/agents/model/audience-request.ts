import { ACQUISITION_AGENT, type AgentCreateRequest } from './record';

/** The form values of a new audience. */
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

/** Trims the fields and removes empty ones; undefined if none is left. */
function filledFields<Fields extends Record<string, string | readonly string[] | undefined>>(
  fields: Fields,
): Partial<Fields> | undefined {
  const filled = Object.entries(fields).flatMap(([name, value]) => {
    const trimmed = typeof value === 'string' ? value.trim() : value;
    return trimmed?.length ? [[name, trimmed]] : [];
  });
  return filled.length ? (Object.fromEntries(filled) as Partial<Fields>) : undefined;
}

/** Builds the request for a new audience. Its own screens never change its product, markets and company types later. */
export function audienceRequest(input: AudienceDraft): AgentCreateRequest {
  const { p1, p2, p3 } = input.priorityRules ?? {};
  const priority = filledFields({ p1, p2, p3 });
  const titles = filledFields({
    target_titles: input.targetTitles?.map((title) => title.trim()).filter(Boolean),
  });
  return {
    agent_type: ACQUISITION_AGENT,
    name: input.name.trim(),
    description: '',
    avatar_url: null,
    audience_locked: true,
    prompt_slots: {
      seller: {
        main_products: input.product.trim(),
        ...filledFields({ selling_points: input.sellingPoints }),
      },
      icp: {
        countries: input.countries.join('、'),
        company_types: input.companyTypes,
        ...filledFields({
          headcount_ranges: input.headcountRanges,
          extra_description: input.extraDescription,
        }),
      },
      ...(priority ? { priority } : {}),
      contact_policy: { enabled: input.contactPolicyEnabled !== false, ...titles },
    },
  };
}
