import { isInActiveOrganization } from '@/navigation/organization-role';
import { withAllowedLeadCount } from '../model/agent-form';
import type { AgentCreateRequest } from '../model/record';
import type { AgentForms } from './forms';
import type { RunStores } from './start-run';
import type { AgentFormValues } from './types';

const leadCountOf = ({ form }: AgentFormValues) => form.prompt_slots.run?.target_lead_count;

/**
 * Returns a function that adjusts a form's number of companies per run to what the membership allows. It changes nothing until the
 * membership is loaded; the open form is limited then.
 */
export function createLeadCountLimit(
  forms: AgentForms,
  { credit, navigation }: Pick<RunStores, 'credit' | 'navigation'>,
) {
  function limitLeadCount(form: AgentCreateRequest): AgentCreateRequest {
    const { creditLoaded, memberType } = credit.getState();
    const { userInfo } = navigation.getState();
    if (!creditLoaded || !userInfo) return form;
    return withAllowedLeadCount(form, memberType, isInActiveOrganization(userInfo));
  }

  const limit = (values: AgentFormValues) => ({ ...values, form: limitLeadCount(values.form) });
  function limitOpenForm(): void {
    const editor = forms.current();
    if (!editor || editor.isReadOnly) return;
    const values = limit(editor.values);
    if (leadCountOf(values) !== leadCountOf(editor.values))
      // Also in `saved`, as this is no edit of the user.
      forms.change(editor.key, { values, saved: limit(editor.saved) });
  }
  credit.subscribe((current, before) => {
    if (current.creditLoaded !== before.creditLoaded) limitOpenForm();
  });
  navigation.subscribe((current, before) => {
    if (current.userInfo !== before.userInfo) limitOpenForm();
  });
  return limitLeadCount;
}
