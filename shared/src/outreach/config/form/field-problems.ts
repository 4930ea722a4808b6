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

/** Tells whether one of these fields lacks something. Nothing does before the user has tried to save. */
export function findProblems(
  { form, formSnapshot, modalMode, formSubmitAttempted }: OutreachEditor,
  { mailboxes, linkedIn }: Accounts,
  poolTier: OutreachState['poolTier'],
  isCompact: boolean,
): (...fields: string[]) => boolean {
  if (!formSubmitAttempted) return () => false;
  const saved = modalMode === 'create' ? null : mergeOutreachPromptSlots(formSnapshot.prompt_slots);
  // Without a list nobody knows whether an account works: it is not called broken.
  const mailboxIds = usableIds(mailboxes.data);
  const linkedInIds = usableIds(linkedIn.data);
  const { fieldErrors } = validateOutreachForm(form, {
    v2Minimal: isCompact,
    ...(mailboxIds ? { validEmailAccountIds: mailboxIds } : {}),
    ...(linkedInIds ? { validLinkedinAccountIds: linkedInIds } : {}),
    occupiedLinkedinAccountAgents: new Map(
      (linkedIn.data ?? []).flatMap(({ id, bound_agent }) =>
        bound_agent?.name ? [[id, bound_agent.name] as const] : [],
      ),
    ),
    originalEmailAccountId: saved?.schedule.email_account_id ?? null,
    originalLinkedinAccountId: saved?.schedule.linkedin_account_id ?? null,
    poolCapacityOriginal: saved && resolveOutreachPoolCapacity(saved),
    poolCapacityLimit: poolTier?.limit ?? null,
    ...(poolTier ? { poolTierLabel: poolTier.label } : {}),
  });
  const lacking = Object.keys(fieldErrors);
  return (...fields) =>
    lacking.some((field) =>
      fields.some((wanted) =>
        wanted === EMAIL_STEP_FIELD_PREFIX ? field.startsWith(wanted) : field === wanted,
      ),
    );
}
