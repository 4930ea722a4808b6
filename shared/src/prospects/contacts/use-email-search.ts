import { isUserReadableText } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { unlockProspectContact } from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { usePaidRequest } from './use-paid-request';
import type { ContactActionOptions, PendingContactActions } from './use-pending-contact-actions';
import { useStoredContact } from './use-stored-contact';

const NOT_FOUND = '未找到邮箱';

const hasEmail = (contact: ProspectKeyContact | undefined): boolean => channelText(contact?.email) !== '';

/** Searches other sources for a contact's address. */
export function useEmailSearch(
  options: ContactActionOptions,
  pendingActions: PendingContactActions,
): () => Promise<void> {
  const { contact, companyBasicId, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const { updateStored, findStored } = useStoredContact(options);
  const toast = useToast();

  function showResult(response: ApiResult<ProspectCompany>) {
    if (response.error === undefined) updateStored(response.data);
    // Also after a refusal: points may have been spent elsewhere.
    emitCrossPlatformEvent('credit_done', {});
    onUnlocked();
    // 404 means that no address was found; the general text for it mentions deleted content.
    if (response.error !== undefined && response.status === 404)
      return toast.info(isUserReadableText(response.error) ? response.error : NOT_FOUND);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '解锁失败，请稍后重试' });
    // The contact may have been removed meanwhile. A response without contacts tells nothing.
    if (response.data.key_contact && !hasEmail(findStored(response.data))) toast.info(NOT_FOUND);
    else toast.success('联系人邮箱已解锁');
  }
  return usePaidRequest(options, pendingActions, {
    action: 'search',
    scope: 'email_search',
    send: () => unlockProspectContact(companyBasicId, { name, personId }),
    // A contact that was removed can no longer get one.
    hasResult: (stored) => !stored || hasEmail(stored) || stored.has_email === false,
    onOutcome: showResult,
  });
}
