import { loadedData } from '@/core/reading';
import { isUsableAccount } from '../../accounts/account-options';
import { validateOutreachForm } from '../../model/check-form';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { EMAIL_STEP_FIELD_PREFIX } from '../../model/form-fields';
import { resolveOutreachPoolCapacity } from '../../model/pool-capacity';
import type { OutreachEditor, OutreachState } from '../../state/types';
import type { FormSources } from './use-form-sources';

type Accounts = Pick<FormSources, 'mailboxes' | 'linkedIn'>;
const usableIds = (accounts: readonly { id: number; status?: string }[] | undefined) =>
  accounts?.filter(isUsableAccount).map(({ id }) => id);

/**
 * Returns a function that checks whether any of the given fields is invalid; `EMAIL_STEP_FIELD_PREFIX` stands for all
 * fields of the mails. Before the first attempt to save, no field counts as invalid.
 */
export function createErrorCheck(
  { values: { form }, saved, recordId, formSubmitAttempted }: OutreachEditor,
  { mailboxes, linkedIn }: Accounts,
  poolTier: OutreachState['poolTier'],
  isShort: boolean,
): (...fields: string[]) => boolean {
  if (!formSubmitAttempted) return () => false;
  const savedSlots = recordId === null ? null : mergeOutreachPromptSlots(saved.form.prompt_slots);
  const { fieldErrors } = validateOutreachForm(form, {
    v2Minimal: isShort,
    validEmailAccountIds: usableIds(loadedData(mailboxes)),
    validLinkedinAccountIds: usableIds(loadedData(linkedIn)),
    occupiedLinkedinAccountAgents: new Map(
      (loadedData(linkedIn) ?? []).flatMap(({ id, bound_agent }) =>
        bound_agent?.name ? [[id, bound_agent.name] as const] : [],
      ),
    ),
    originalEmailAccountId: savedSlots?.schedule.email_account_id ?? null,
    originalLinkedinAccountId: savedSlots?.schedule.linkedin_account_id ?? null,
    poolCapacityOriginal: savedSlots && resolveOutreachPoolCapacity(savedSlots),
    poolCapacityLimit: poolTier?.limit ?? null,
    poolTierLabel: poolTier?.label,
  });
  const invalidFields = Object.keys(fieldErrors);
  return (...fields) =>
    invalidFields.some((field) =>
      fields.some((target) =>
        target === EMAIL_STEP_FIELD_PREFIX ? field.startsWith(target) : field === target,
      ),
    );
}
