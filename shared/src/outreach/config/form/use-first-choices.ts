import { useCallback, useEffect, useRef } from 'react';
import type { DeepPartial } from '@/agents/model/record';
import { useLatest } from '@/platform/use-latest';
import { isUsableAccount } from '../../accounts/account-options';
import type { OutreachPromptSlots } from '../../model/form';
import { repairSeaGroups } from '../../model/source-selection';
import { useOutreachContext } from '../../store';
import type { FormSources } from './use-form-sources';

interface OpenForm {
  /** Null for one that is being created. */
  agentId: number | null;
  readOnly: boolean;
  isCompact: boolean;
  isLayoutKnown: boolean;
  slots: OutreachPromptSlots;
  sources: FormSources;
}

/** What the form chooses by itself, where there is nothing to decide. */
export function useFirstChoices(form: OpenForm): void {
  const isNew = form.agentId === null;
  const applyDefault = useOutreachContext((state) => state.applyDefaultPromptSlots);
  const update = useOutreachContext((state) => state.updatePromptSlots);
  const choose = useCallback(
    (change: DeepPartial<OutreachPromptSlots>) => (isNew ? applyDefault : update)(change),
    [isNew, applyDefault, update],
  );
  useGroups(form, choose);
  useMailbox(form, choose);
}

type Choose = (change: DeepPartial<OutreachPromptSlots>) => void;

/** In the full form an assistant needs a group. */
function useGroups({ readOnly, isCompact, isLayoutKnown, slots, sources }: OpenForm, choose: Choose): void {
  const { data: groups, failure, retry } = sources.seaGroups;
  const chosen = slots.prospect.sea_group_ids;
  // Until the layout is certain nothing is chosen: an assistant for all prospects would be narrowed to one group unseen.
  const isIncomplete =
    isLayoutKnown && !isCompact && !readOnly && !!groups?.length && repairSeaGroups(groups, chosen) !== null;
  const hasFailed = failure !== null;
  const latest = useLatest(chosen);
  useEffect(() => {
    if (!isIncomplete || hasFailed) return;
    let isCurrent = true;
    // A group that is missing in the list may have been made on another device since that was read.
    void retry().then((newest) => {
      const repaired = isCurrent && newest?.length ? repairSeaGroups(newest, latest.current) : null;
      if (repaired) choose({ prospect: { sea_group_ids: repaired } });
    });
    return () => void (isCurrent = false);
  }, [isIncomplete, hasFailed, retry, latest, choose]);
}

/**
 * The first mailbox that works is offered once; whoever takes it out again wants none. For an assistant that exists, only one
 * that is bound while its form is open is meant.
 */
function useMailbox({ agentId, readOnly, isCompact, slots, sources }: OpenForm, choose: Choose): void {
  const offer = useRef({ agentId, wasMade: false, wasMissing: false });
  const mailboxes = sources.mailboxes.data;
  const hasMailbox = slots.schedule.email_account_id !== null;
  useEffect(() => {
    if (offer.current.agentId !== agentId) offer.current = { agentId, wasMade: false, wasMissing: false };
    const { wasMade, wasMissing } = offer.current;
    if (readOnly || !isCompact || !mailboxes || wasMade) return;
    const usable = mailboxes.find(isUsableAccount);
    offer.current = { agentId, wasMade: !!usable, wasMissing: !usable };
    if (usable && !hasMailbox && (agentId === null || wasMissing))
      choose({ schedule: { email_account_id: usable.id } });
  }, [agentId, readOnly, isCompact, mailboxes, hasMailbox, choose]);
}
