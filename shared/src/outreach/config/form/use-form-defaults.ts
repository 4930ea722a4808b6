import { useCallback, useEffect, useRef } from 'react';
import { loadedData } from '@/core/reading';
import type { DeepPartial } from '@/platform/deep-patch';
import { useLatest } from '@/platform/use-latest';
import { isUsableAccount } from '../../accounts/account-options';
import type { OutreachPromptSlots } from '../../model/form';
import { repairSeaGroups } from '../../model/channel-and-group-selection';
import { useOutreachContext } from '../../store';
import type { FormSources } from './use-form-sources';

interface OpenForm {
  /** Null for a new assistant. */
  agentId: number | null;
  readOnly: boolean;
  isShort: boolean;
  isLayoutKnown: boolean;
  slots: OutreachPromptSlots;
  sources: FormSources;
}

/** Preselects a group and a mailbox. */
export function useFormDefaults(form: OpenForm): void {
  const isNew = form.agentId === null;
  const applyDefault = useOutreachContext((state) => state.applyDefaultPromptSlots);
  const update = useOutreachContext((state) => state.updatePromptSlots);
  // In an existing assistant the change must be saved, so it counts as an edit.
  const applyChange = useCallback(
    (change: DeepPartial<OutreachPromptSlots>) => (isNew ? applyDefault : update)(change),
    [isNew, applyDefault, update],
  );
  useDefaultGroup(form, applyChange);
  useDefaultMailbox(form, applyChange);
}

type ApplyChange = (change: DeepPartial<OutreachPromptSlots>) => void;

/** Selects the default group in the full form, which requires one, and removes deleted groups. */
function useDefaultGroup(
  { readOnly, isShort, isLayoutKnown, slots, sources }: OpenForm,
  applyChange: ApplyChange,
): void {
  const { failure, retry } = sources.seaGroups;
  const groups = loadedData(sources.seaGroups);
  const selected = slots.prospect.sea_group_ids;
  // Waits until the layout is known: in the short form "no group" means all prospects, which must not change
  // unnoticed.
  const needsRepair =
    isLayoutKnown && !isShort && !readOnly && !!groups?.length && repairSeaGroups(groups, selected) !== null;
  const hasFailed = failure !== null;
  const latestSelected = useLatest(selected);
  useEffect(() => {
    if (!needsRepair || hasFailed) return;
    let isCurrent = true;
    // The list may be outdated: a missing group may have been created on another device. Reload before removing it.
    void retry().then((newest) => {
      const repaired = isCurrent && newest?.length ? repairSeaGroups(newest, latestSelected.current) : null;
      if (repaired) applyChange({ prospect: { sea_group_ids: repaired } });
    });
    return () => void (isCurrent = false);
  }, [needsRepair, hasFailed, retry, latestSelected, applyChange]);
}

/**
 * Preselects the first usable mailbox once, so that the user can deselect it. For existing assistants only if the
 * mailbox was connected while the form was open.
 */
function useDefaultMailbox(
  { agentId, readOnly, isShort, slots, sources }: OpenForm,
  applyChange: ApplyChange,
): void {
  const mailboxes = loadedData(sources.mailboxes);
  const hasMailbox = slots.schedule.email_account_id !== null;
  const isDecided = useRef(false);
  const hadNoneUsable = useRef(false);
  useEffect(() => {
    if (readOnly || !isShort || !mailboxes || isDecided.current) return;
    const usable = mailboxes.find(isUsableAccount);
    if (!usable) {
      // A mailbox that is usable later was connected meanwhile.
      hadNoneUsable.current = true;
      return;
    }
    isDecided.current = true;
    const canPreselect = agentId === null || hadNoneUsable.current;
    if (canPreselect && !hasMailbox) applyChange({ schedule: { email_account_id: usable.id } });
  }, [agentId, readOnly, isShort, mailboxes, hasMailbox, applyChange]);
}
