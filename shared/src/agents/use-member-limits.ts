import { useMemo } from 'react';
import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { withAllowedLeadCount } from './model/agent-form';
import type { AgentCreateRequest } from './model/record';

/**
 * The membership that limits automatic runs and the number of companies per run. While it is unknown, it limits nothing here and
 * must not be treated as a free one. The service checks automatic runs too.
 */
export function useMemberLimits() {
  const tier = useCreditContext((state) => state.memberType);
  const isTierKnown = useCreditContext((state) => state.creditLoaded);
  const isKnown = useNavigationContext((state) => state.userInfo !== null) && isTierKnown;
  const isInOrganization = useNavigationContext((state) => isInActiveOrganization(state.userInfo));
  return {
    tier,
    isTierKnown,
    isInOrganization,
    isKnown,
    allowsAnyLeadCount: isInOrganization || !isKnown,
  };
}

/**
 * Returns an agent's form as the screen shows it: with no more companies per run than the membership allows. Runs use the stored
 * number, so a save must include the one shown. It is no edit of the user, who can close the form without a question.
 */
export function useAllowedForm(form: AgentCreateRequest): AgentCreateRequest {
  const { tier, isInOrganization, isKnown } = useMemberLimits();
  return useMemo(
    () => (isKnown ? withAllowedLeadCount(form, tier, isInOrganization) : form),
    [form, tier, isInOrganization, isKnown],
  );
}
