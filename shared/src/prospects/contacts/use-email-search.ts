import { useEffect, useEffectEvent } from 'react';
import { isUserReadableText } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { unlockProspectContact } from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { useStoredContact } from './use-stored-contact';
import type { ContactWork, ContactWorkOptions } from './use-work';

const NOT_FOUND = '未找到邮箱';
/** Longer than a search takes: whatever has not come by then is not on its way. */
const SEARCH_LASTS_MS = 60_000;
const LOOK_EVERY_MS = 3000;
/** A line that broke may never have carried the search: nobody waits for that as long. */
const AFTER_A_CUT_MS = 12_000;

const hasEmail = (person: ProspectKeyContact): boolean => channelText(person.email) !== '';
/** Nothing more is to be found; nor for somebody who is gone. */
const isSearched = (person: ProspectKeyContact | undefined): boolean =>
  !person || hasEmail(person) || person.has_email === false;

/** Searches other sources for somebody's address. One search costs once, also where a reload cuts off its answer. */
export function useEmailSearch(
  options: ContactWorkOptions,
  { during, begunSearch }: ContactWork,
): () => Promise<void> {
  const { contact, companyBasicId, canUnlock, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const { ask, show, personIn, awaitThem } = useStoredContact(options);
  const toast = useToast();

  async function search() {
    const answer = await during('search', async () => {
      begunSearch.save(Date.now());
      const outcome = await ask(unlockProspectContact(companyBasicId, { name, personId }), hasEmail);
      begunSearch.discard();
      return outcome;
    });
    if (!answer) return;
    tellFound(answer);
    if (isResponseLost(answer)) await waitForFind(AFTER_A_CUT_MS);
  }

  /** Pressed again, a search that goes on at the service would be paid for twice. */
  async function waitForFind(atMostMs: number) {
    const company = await during('search', async () => {
      const found = await awaitThem(isSearched, LOOK_EVERY_MS, atMostMs / LOOK_EVERY_MS);
      begunSearch.discard();
      return found;
    });
    if (company) tellFound({ data: company, status: 200 });
  }

  /** A reload has cut off the answer. */
  const resumeSearch = useEffectEvent(async (begunAt: number) => {
    if (isSearched(contact) || Date.now() - begunAt > SEARCH_LASTS_MS) return begunSearch.discard();
    await waitForFind(SEARCH_LASTS_MS);
  });
  const { value: begunAt } = begunSearch;
  useEffect(() => {
    if (begunAt !== undefined && canUnlock) void resumeSearch(begunAt);
  }, [begunAt, canUnlock]);

  function tellFound(answer: ApiResult<ProspectCompany>) {
    if (answer.error === undefined) show(answer.data);
    // After a refusal, too: it may be about points that were spent elsewhere.
    emitCrossPlatformEvent('credit_done', {});
    onUnlocked();
    // Nobody was found; the general words for this status speak of deleted content.
    if (answer.error !== undefined && answer.status === 404)
      return toast.info(isUserReadableText(answer.error) ? answer.error : NOT_FOUND);
    if (answer.error !== undefined)
      return toast.showErrorNotice(answer, { fallback: '解锁失败，请稍后重试' });
    const found = personIn(answer.data);
    if (found && !hasEmail(found)) toast.info(NOT_FOUND);
    else toast.success('联系人邮箱已解锁');
  }
  return search;
}
