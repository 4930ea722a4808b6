import { useAuthContext } from '@/core/auth';
import { loadedData } from '@/core/reading';
import type { WriteStored } from '@/design/mail-html';
import { toMailboxOption } from '../../accounts/account-options';
import { MailboxesFailure } from '../../accounts/MailboxesFailure';
import { pickSignatureImage } from '../../pick-agent-image';
import { OutreachCoreFieldsV2, OutreachMoreConfigAccordion } from '../../shared-parts';
import { useQuickStartContext, useQuickStartState } from './context';
import { MoreSettings } from './MoreSettings';
import { findDraftProblem } from './request';
import { ScopeNotice } from './ScopeNotice';

/** All fields of the assistant being set up; optional ones are in a collapsible section. */
export function DraftFields({ isPreview = false }: { isPreview?: boolean }) {
  const { quickStart, sources, tier, openMailboxes } = useQuickStartContext();
  const { update } = quickStart;
  const draft = useQuickStartState((state) => state.draft);
  const hasTriedToSubmit = useQuickStartState((state) => state.hasTriedToSubmit);
  const hasCapacityError =
    hasTriedToSubmit && findDraftProblem(draft, tier)?.field === 'schedule.pool_capacity';
  const isMoreOpen = useQuickStartState((state) => state.isMoreOpen);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const pickImage = (pasted?: File) => pickSignatureImage(userId, pasted);
  const changeSignature: WriteStored = (signature, insertLateImage) => {
    // An image uploaded after the editor was closed is inserted into the newest text.
    const { draft: current } = quickStart.store.getState();
    update({ signature: insertLateImage ? insertLateImage(current.signature) : signature });
  };
  return (
    <>
      <ScopeNotice />
      <MailboxesFailure mailboxes={sources.mailboxes} />
      <OutreachCoreFieldsV2
        compactHeader={isPreview}
        variant={isPreview ? 'default' : 'quickStartSplit'}
        name={draft.agentName}
        avatarUrl={draft.avatarUrl}
        emailAccountId={draft.emailAccountId}
        lostEmailAccountId={draft.emailAccountId === null ? draft.chosenMailboxId : null}
        emailOptions={loadedData(sources.mailboxes)?.map(toMailboxOption)}
        onOpenEmailAccounts={openMailboxes}
        targetProfileDescription={draft.targetProfileDescription}
        signature={draft.signature}
        companyName={draft.company?.company_name ?? ''}
        executionMode={draft.executionMode}
        workdays={draft.workdays}
        workHours={draft.workHours}
        timezone={draft.timezone}
        seaGroupIds={draft.seaGroupIds}
        nameError={hasTriedToSubmit && !draft.agentName.trim()}
        profileError={hasTriedToSubmit && !draft.targetProfileDescription.trim()}
        onPickSignatureImage={pickImage}
        onChangeName={(agentName) => update({ agentName })}
        onChangeAvatar={(avatarUrl) => update({ avatarUrl })}
        onChangeEmailAccount={quickStart.chooseMailbox}
        onChangeTargetProfile={(targetProfileDescription) => update({ targetProfileDescription })}
        onChangeSignature={changeSignature}
        onChangeExecutionMode={(executionMode) => update({ executionMode })}
        onChangeWorkHours={(workHours) => update({ workHours })}
        onChangeWorkdays={(workdays) => update({ workdays })}
        onChangeTimezone={(timezone) => update({ timezone })}
      />
      <OutreachMoreConfigAccordion
        expanded={isMoreOpen}
        hasError={hasCapacityError}
        onToggle={quickStart.toggleMore}
        onRestoreDefaults={quickStart.restoreDefaults}
      >
        <MoreSettings draft={draft} hasCapacityError={hasCapacityError} pickSignatureImage={pickImage} />
      </OutreachMoreConfigAccordion>
    </>
  );
}
