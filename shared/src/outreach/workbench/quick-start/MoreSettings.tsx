import { loadedData } from '@/core/reading';
import type { PickImage } from '@/design/mail-html';
import { toLinkedInOption, toMailboxOption } from '../../accounts/account-options';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import { countSeaGroups, toggleChannel } from '../../model/channel-and-group-selection';
import {
  OutreachChannelsAccountsSection,
  OutreachContentTemplateSection,
  OutreachExecutionSection,
  OutreachProspectListSection,
  OutreachTargetingSection,
} from '../../shared-parts';
import { useQuickStartContext } from './context';
import type { OutreachQuickStartDraft } from './draft';

const DEFAULT_MAILS = { authoring_mode: 'points' as const, steps: buildDefaultOutreachEmailSteps() };

interface MoreSettingsProps {
  draft: OutreachQuickStartDraft;
  hasCapacityError: boolean;
  pickSignatureImage: PickImage;
}

/** The sections of the assistant form, without the fields that are already shown above. */
export function MoreSettings({ draft, hasCapacityError, pickSignatureImage }: MoreSettingsProps) {
  const { quickStart, sources, tier, goAcquire, manageSeaGroups } = useQuickStartContext();
  const { update } = quickStart;
  const { channels, seaGroupIds, targeting, scheduleSettings, emailSteps } = draft;
  const groups = loadedData(sources.seaGroups) ?? [];
  const selectedTotal = countSeaGroups(groups, seaGroupIds);
  const promptSlots = mergeOutreachPromptSlots({
    company: draft.company,
    sender: draft.sender,
    copy_policy: draft.copyPolicy,
  });
  return (
    <>
      <OutreachChannelsAccountsSection
        hideAccountSelect
        selectedChannels={channels}
        linkedinOptions={(loadedData(sources.linkedIn) ?? []).map(toLinkedInOption)}
        emailOptions={(loadedData(sources.mailboxes) ?? []).map(toMailboxOption)}
        linkedinAccountId={draft.linkedinAccountId}
        emailAccountId={draft.emailAccountId}
        onToggleChannel={(channel) => update({ channels: toggleChannel(channels, channel) })}
        onChangeLinkedinAccount={(linkedinAccountId) => update({ linkedinAccountId })}
        onChangeEmailAccount={quickStart.chooseMailbox}
      />
      <OutreachProspectListSection
        hideFlowPreview
        allowAllProspects
        seaGroups={groups}
        seaGroupsLoading={sources.seaGroups.isLoading}
        onRetrySeaGroups={sources.seaGroups.failure ? sources.seaGroups.retry : undefined}
        selectedSeaGroupIds={seaGroupIds}
        prospectTotal={sources.prospectTotal}
        selectedSeaGroupTotal={selectedTotal}
        pickedCount={draft.companyBasicIds.length}
        onToggleSeaGroup={(id) => update({ seaGroupIds: [id], companyBasicIds: [] })}
        onSelectAllProspects={() => update({ seaGroupIds: [], companyBasicIds: [] })}
        onManageSeaGroups={manageSeaGroups}
        onSeaGroupMembersChanged={sources.reloadCounts}
        onGoAcquire={goAcquire}
      />
      <OutreachTargetingSection
        hideFlowPreview
        hideProfileInput
        hasError={hasCapacityError}
        maxConcurrentError={hasCapacityError}
        targeting={targeting}
        poolCapacity={draft.poolCapacity}
        poolCapacityLimit={tier?.limit ?? null}
        poolTierLabel={tier?.label}
        targetProfileDescription={draft.targetProfileDescription}
        seaGroupTotal={selectedTotal}
        poolTotal={null}
        seaGroupName={groups.find(({ id }) => id === seaGroupIds[0])?.name ?? ''}
        seaGroupId={seaGroupIds[0] ?? null}
        onUpdateTargeting={(change) => update({ targeting: { ...targeting, ...change } })}
        onPoolCapacityChange={quickStart.setCapacity}
        onUpdateProspect={({ target_profile_description }) =>
          update({ targetProfileDescription: target_profile_description })
        }
      />
      <OutreachContentTemplateSection
        hideRecommendedFlow
        hideSignatureEditor
        authoringMode={draft.authoringMode}
        steps={emailSteps}
        savedMails={DEFAULT_MAILS}
        signature={draft.signature}
        company={promptSlots.company}
        sender={promptSlots.sender}
        copyPolicy={promptSlots.copy_policy}
        targetingMode="profile"
        targetProfileDescription={draft.targetProfileDescription}
        quotePrevious={draft.quotePrevious}
        allowImages={draft.allowImages}
        onChangeSteps={(steps, mode = draft.authoringMode) =>
          update({ emailSteps: steps, authoringMode: mode })
        }
        onChangeSignature={(signature) => update({ signature })}
        onPickSignatureImage={pickSignatureImage}
        onToggleQuotePrevious={() => update({ quotePrevious: !draft.quotePrevious })}
        onToggleAllowImages={() => update({ allowImages: !draft.allowImages })}
      />
      <OutreachExecutionSection
        hideApprovalCards
        schedule={{
          execution_mode: draft.executionMode,
          workdays: draft.workdays,
          work_hours: draft.workHours,
          timezone: draft.timezone,
        }}
        settings={scheduleSettings}
        onUpdateSettings={({ notification }) =>
          update({
            scheduleSettings: {
              ...scheduleSettings,
              notification: { ...scheduleSettings.notification, ...notification },
            },
          })
        }
      />
    </>
  );
}
