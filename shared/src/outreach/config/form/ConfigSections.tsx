import { loadedData } from '@/core/reading';
import { toLinkedInOption, toMailboxOption } from '../../accounts/account-options';
import { buildOutreachEmailDesignerPatch } from '../../model/authoring-mode';
import { EMAIL_STEP_FIELD_PREFIX } from '../../model/form-fields';
import { readOutreachPoolCapacityInput } from '../../model/pool-capacity';
import { toggleChannel } from '../../model/channel-and-group-selection';
import { OutreachContentTemplateSection } from '../content/OutreachContentTemplateSection';
import { OutreachChannelsAccountsSection } from '../sections/OutreachChannelsAccountsSection';
import { OutreachExecutionSection } from '../sections/OutreachExecutionSection';
import { OutreachProspectListSection } from '../sections/OutreachProspectListSection';
import { OutreachTargetingSection } from '../sections/OutreachTargetingSection';
import { useOutreachContext } from '../../store';
import type { OutreachTaskConfigFormProps } from '../props';
import { FormPart } from './FormPart';
import type { ConfigForm } from './use-config-form';

type Props = Pick<
  OutreachTaskConfigFormProps,
  'onSectionLayout' | 'onGoAcquire' | 'addProspectsSignal' | 'emailHighlightNonce'
> & { form: ConfigForm; onManageSeaGroups: () => void };

/** Fields that the short form renders above the sections, with their errors. */
const MAIN_FIELDS = [
  'schedule.email_account_id',
  'schedule.workdays',
  'schedule.work_hours',
  'prospect.target_profile_description',
  'email.signature',
];

/** The five sections of an assistant's form. In the short form they lack the main fields. */
export function ConfigSections({ form, onSectionLayout, onManageSeaGroups, ...props }: Props) {
  const { slots, sources, targeting, isShort, readOnly, locks } = form;
  const { schedule, prospect, email } = slots;
  const { authoring_mode, steps } = email.email_designer;
  const update = useOutreachContext((state) => state.updatePromptSlots);
  const updateSettings = useOutreachContext((state) => state.updateScheduleSettings);
  const poolTier = useOutreachContext((state) => state.poolTier);
  const groups = loadedData(sources.seaGroups) ?? [];
  /** The user can select only one, but stored settings may contain several. */
  const [primaryGroupId = null] = prospect.sea_group_ids;
  const hasError = (...fields: string[]) =>
    form.hasError(...fields.filter((field) => !isShort || !MAIN_FIELDS.includes(field)));

  return (
    <>
      <FormPart section="channels" onSectionLayout={onSectionLayout}>
        <OutreachChannelsAccountsSection
          hideAccountSelect={isShort}
          readOnly={readOnly}
          selectedChannels={schedule.channels}
          linkedinOptions={(loadedData(sources.linkedIn) ?? []).map(toLinkedInOption)}
          emailOptions={(loadedData(sources.mailboxes) ?? []).map(toMailboxOption)}
          linkedinAccountId={schedule.linkedin_account_id}
          emailAccountId={schedule.email_account_id}
          linkedinAccountLocked={locks.linkedIn}
          emailAccountLocked={locks.mailbox}
          emailAccountRebindable={locks.isRebindable}
          emailHighlightNonce={props.emailHighlightNonce ?? 0}
          hasError={hasError(
            'schedule.channels',
            'schedule.linkedin_account_id',
            'schedule.email_account_id',
          )}
          channelError={hasError('schedule.channels')}
          linkedinError={hasError('schedule.linkedin_account_id')}
          emailError={hasError('schedule.email_account_id')}
          onToggleChannel={(channel) =>
            update({ schedule: { channels: toggleChannel(schedule.channels, channel) } })
          }
          onChangeLinkedinAccount={(id) => update({ schedule: { linkedin_account_id: id } })}
          onChangeEmailAccount={(id) => update({ schedule: { email_account_id: id } })}
        />
      </FormPart>
      <FormPart section="prospects" onSectionLayout={onSectionLayout}>
        <OutreachProspectListSection
          hideFlowPreview={isShort}
          allowAllProspects={isShort}
          readOnly={readOnly}
          seaGroups={groups}
          seaGroupsLoading={sources.seaGroups.isLoading}
          onRetrySeaGroups={sources.seaGroups.failure ? sources.seaGroups.retry : undefined}
          selectedSeaGroupIds={prospect.sea_group_ids}
          prospectTotal={sources.prospectTotal}
          selectedSeaGroupTotal={form.selectedSeaGroupTotal}
          hasError={hasError('prospect.sea_group_ids')}
          onToggleSeaGroup={(id) => update({ prospect: { sea_group_ids: [id] } })}
          onSelectAllProspects={() => update({ prospect: { sea_group_ids: [] } })}
          onManageSeaGroups={onManageSeaGroups}
          onSeaGroupMembersChanged={sources.reloadCounts}
          onGoAcquire={props.onGoAcquire}
          addProspectsSignal={props.addProspectsSignal ?? 0}
        />
      </FormPart>
      <FormPart section="targeting" onSectionLayout={onSectionLayout}>
        <OutreachTargetingSection
          hideFlowPreview={isShort}
          hideProfileInput={isShort}
          readOnly={readOnly}
          targeting={targeting}
          poolCapacity={readOutreachPoolCapacityInput(slots)}
          poolCapacityLimit={poolTier?.limit ?? null}
          poolTierLabel={poolTier?.label}
          targetProfileDescription={prospect.target_profile_description}
          seaGroupTotal={form.selectedSeaGroupTotal}
          poolTotal={form.poolTotal}
          seaGroupName={groups.find(({ id }) => id === primaryGroupId)?.name ?? ''}
          seaGroupId={primaryGroupId}
          poolName={form.poolName}
          poolAgentId={form.agentId}
          hasError={hasError('prospect.target_profile_description', 'schedule.pool_capacity')}
          maxConcurrentError={hasError('schedule.pool_capacity')}
          profileError={hasError('prospect.target_profile_description')}
          onUpdateTargeting={(change) => update({ prospect: { targeting: { ...targeting, ...change } } })}
          onPoolCapacityChange={(pool_capacity) => update({ schedule: { pool_capacity } })}
          onUpdateProspect={(change) => update({ prospect: change })}
        />
      </FormPart>
      <FormPart section="content" onSectionLayout={onSectionLayout}>
        <OutreachContentTemplateSection
          hideRecommendedFlow={isShort}
          hideSignatureEditor={isShort}
          readOnly={readOnly}
          authoringMode={authoring_mode}
          steps={steps}
          savedMails={form.savedMails}
          signature={email.signature}
          company={slots.company}
          sender={slots.sender}
          copyPolicy={slots.copy_policy}
          targetingMode={targeting.mode}
          targetProducts={prospect.target_products}
          targetProfileDescription={prospect.target_profile_description}
          quotePrevious={email.quote_previous}
          allowImages={!!email.allow_images}
          hasError={hasError('email.signature', EMAIL_STEP_FIELD_PREFIX)}
          signatureError={hasError('email.signature')}
          onChangeSteps={(next, mode = authoring_mode) =>
            update({ email: { email_designer: buildOutreachEmailDesignerPatch(next, mode) } })
          }
          onChangeSignature={form.changeSignature}
          onPickSignatureImage={form.pickSignatureImage}
          onToggleQuotePrevious={() => update({ email: { quote_previous: !email.quote_previous } })}
          onToggleAllowImages={() => update({ email: { allow_images: !email.allow_images } })}
        />
      </FormPart>
      <FormPart section="schedule" onSectionLayout={onSectionLayout}>
        <OutreachExecutionSection
          readOnly={readOnly}
          schedule={schedule}
          hideApprovalCards={isShort}
          settings={form.settings}
          hasError={hasError(
            'schedule.workdays',
            'schedule.work_hours',
            'notification.notify_email',
            'notification.notify_wecom_webhook_url',
          )}
          workdayError={hasError('schedule.workdays')}
          workHoursError={hasError('schedule.work_hours')}
          notificationEmailError={hasError('notification.notify_email')}
          notificationWecomError={hasError('notification.notify_wecom_webhook_url')}
          onUpdateSchedule={(change) => update({ schedule: change })}
          onUpdateSettings={updateSettings}
        />
      </FormPart>
    </>
  );
}
