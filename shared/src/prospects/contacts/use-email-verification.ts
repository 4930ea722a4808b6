import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { verifyProspectContactEmail } from '../data/calls/contacts';
import { channelText } from '../rules/contact-badges';
import { usePaidRequest } from './use-paid-request';
import type { ContactActionOptions, PendingContactActions } from './use-pending-contact-actions';
import { useStoredContact } from './use-stored-contact';

/** Verifies a contact's address again. */
export function useEmailVerification(
  options: ContactActionOptions,
  pendingActions: PendingContactActions,
): () => Promise<void> {
  const { contact, companyBasicId, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const { updateStored } = useStoredContact(options);
  const toast = useToast();
  return usePaidRequest(options, pendingActions, {
    action: 'verify',
    scope: 'email_verification',
    send: () =>
      verifyProspectContactEmail(companyBasicId, { name, email: channelText(contact.email), personId }),
    hasResult: (stored, verifiedBefore) =>
      stored !== undefined && (stored.email_verified_at ?? '') !== verifiedBefore,
    onOutcome(response) {
      emitCrossPlatformEvent('credit_done', {});
      if (response.error !== undefined)
        return toast.showErrorNotice(response, { fallback: '验证失败，请稍后重试' });
      updateStored(response.data);
      onUnlocked();
      toast.success('邮箱验证已更新');
    },
  });
}
