import { useEffect, useEffectEvent } from 'react';
import { isUserReadableText } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { unlockProspectContact } from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { unansweredOrder } from './unanswered-order';
import { useStoredContact } from './use-stored-contact';
import type { PendingContactActions, ContactActionOptions } from './use-pending-contact-actions';

const NOT_FOUND = '未找到邮箱';
/** Longer than any search takes: it has ended by then. */
const MAX_SEARCH_MS = 60_000;
const POLL_INTERVAL_MS = 3000;
/** Shorter after a broken connection, because the request may not have reached the service. */
const MAX_SEARCH_MS_AFTER_LOSS = 12_000;

const hasEmail = (person: ProspectKeyContact): boolean => channelText(person.email) !== '';
/** True if the search ended or the contact was removed. */
const isSearched = (person: ProspectKeyContact | undefined): boolean =>
  !person || hasEmail(person) || person.has_email === false;

/** Searches other sources for a contact's address. A search is charged once, even if a reload interrupts it. */
export function useEmailSearch(
  options: ContactActionOptions,
  { runAction, key }: PendingContactActions,
): () => Promise<void> {
  const { contact, companyBasicId, canUnlock, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const { resolve, updateStored, personIn, pollContact } = useStoredContact(options);
  const toast = useToast();

  const order = unansweredOrder('email_search', key);

  async function search() {
    const response = await runAction('search', async () => {
      order.begin(MAX_SEARCH_MS);
      const outcome = await resolve(unlockProspectContact(companyBasicId, { name, personId }), hasEmail);
      if (!isResponseLost(outcome)) order.forget();
      else order.keep(outcome.status === GATEWAY_TIMEOUT ? LATE_MS : MAX_SEARCH_MS_AFTER_LOSS);
      return outcome;
    });
    if (!response) return;
    showResult(response);
    if (isResponseLost(response)) await awaitSearch();
  }

  /** Keeps the action busy while the search may continue at the service, even after a reload: another one would be charged. */
  async function awaitSearch() {
    const waitMs = order.remainingMs(MAX_SEARCH_MS);
    if (isSearched(contact) || !waitMs) return order.forget();
    const company = await runAction('search', async () => {
      const updatedCompany = await pollContact(isSearched, POLL_INTERVAL_MS, waitMs);
      order.forget();
      return updatedCompany;
    });
    if (company) showResult({ data: company, status: 200 });
  }
  const resumeSearch = useEffectEvent(awaitSearch);
  useEffect(() => {
    if (canUnlock) void resumeSearch();
  }, [key, canUnlock]);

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
    const contactAfterSearch = personIn(response.data);
    if (contactAfterSearch && !hasEmail(contactAfterSearch)) toast.info(NOT_FOUND);
    else toast.success('联系人邮箱已解锁');
  }
  return search;
}
