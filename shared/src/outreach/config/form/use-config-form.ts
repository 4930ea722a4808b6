import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { loadedData } from '@/core/reading';
import type { WriteStored } from '@/design/mail-html';
import { useIsMounted } from '@/platform/use-is-mounted';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { subscribeOutreachAccountsChanged } from '../../accounts/accounts-changed';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { countSeaGroups } from '../../model/channel-and-group-selection';
import { normalizeOutreachTargeting } from '../../model/targeting';
import { pickSignatureImage } from '../../pick-agent-image';
import { useOutreachV2Features } from '../../state/features';
import type { OutreachEditor } from '../../state/types';
import { useOutreachContext, useOutreachStore } from '../../store';
import { createErrorCheck } from './field-errors';
import { useFormDefaults } from './use-form-defaults';
import { useFormSources } from './use-form-sources';

export type ConfigForm = ReturnType<typeof useConfigForm>;

/** State for both layouts of the form: the open assistant with defaults, its options and its errors. */
export function useConfigForm(editor: OutreachEditor, formV2?: boolean) {
  const { values, saved, isReadOnly: readOnly, editingAgent, recordId: agentId } = editor;
  const isNew = agentId === null;
  const features = useOutreachV2Features();
  const isShort = formV2 ?? features.formV2Enabled;
  const isLayoutKnown = formV2 !== undefined || (!features.loading && !features.error);
  const sources = useFormSources(agentId);
  const poolTier = useOutreachContext((state) => state.poolTier);
  const userId = useAuthContext(({ authData }) => authData?.userId);

  // After the bound mailbox is disconnected, the assistant's record allows selecting another one.
  const refreshAgent = useOutreachContext((state) => state.refreshAgent);
  useEffect(() => subscribeOutreachAccountsChanged(() => void refreshAgent()), [refreshAgent]);
  // The settings may have been changed on another device.
  useOnReturn(refreshAgent, EVERY_RETURN);

  const slots = mergeOutreachPromptSlots(values.form.prompt_slots);
  const savedSlots = mergeOutreachPromptSlots(saved.form.prompt_slots);
  const isRebindable = editingAgent?.can_change_email_account === true;

  const changeSignature = useChangeSignature(editor.key);
  useFormDefaults({ agentId, readOnly, isShort, isLayoutKnown, slots, sources });

  return {
    agentId,
    slots,
    settings: values.scheduleSettings,
    sources,
    targeting: normalizeOutreachTargeting(slots.prospect.targeting),
    selectedSeaGroupTotal: countSeaGroups(loadedData(sources.seaGroups) ?? [], slots.prospect.sea_group_ids),
    poolTotal: isNew ? 0 : (sources.poolTotal ?? editingAgent?.outreach_pool?.total ?? null),
    poolName: editingAgent?.name ?? '',
    isNew,
    isShort,
    readOnly,
    locks: {
      linkedIn: !isNew && !!savedSlots.schedule.linkedin_account_id,
      mailbox: !isNew && !!savedSlots.schedule.email_account_id && !isRebindable,
      isRebindable,
    },
    hasError: createErrorCheck(editor, sources, poolTier, isShort),
    savedMails: savedSlots.email.email_designer,
    changeSignature,
    pickSignatureImage: async (pasted?: File) => (readOnly ? null : pickSignatureImage(userId, pasted)),
  };
}

/** Returns a function that changes the signature, also if an image's upload ends after the text box was closed. */
function useChangeSignature(formKey: OutreachEditor['key']): WriteStored {
  const store = useOutreachStore();
  const isStillOpen = useIsMounted();
  return (signature, insertLateImage) => {
    const { editor, updatePromptSlots } = store.getState();
    if (!insertLateImage) return updatePromptSlots({ email: { signature } });
    // During the upload, the form may have been closed or another assistant opened.
    if (!isStillOpen() || editor?.key !== formKey) return;
    const { email } = mergeOutreachPromptSlots(editor.values.form.prompt_slots);
    updatePromptSlots({ email: { signature: insertLateImage(email.signature) } });
  };
}
