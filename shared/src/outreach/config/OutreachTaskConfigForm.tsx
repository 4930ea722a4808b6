import { useEffect, useState } from 'react';
import { loadedData } from '@/core/reading';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { OutreachConfigFeedbackBar } from '@/feedback/OutreachConfigFeedbackBar';
import { useOptionalProfileModal } from '@/navigation/profile-modal';
import { CustomerSeaGroupManageModal } from '@/prospects/shared-parts';
import { toMailboxOption } from '../accounts/account-options';
import { MailboxesFailure } from '../accounts/MailboxesFailure';
import { EMAIL_STEP_FIELD_PREFIX } from '../model/form-fields';
import { outreachResumeBlockMessage } from '../model/resume-block';
import { OutreachAgentStatusControl } from '../shared-parts';
import type { OutreachEditor } from '../state/types';
import { useOutreachContext } from '../store';
import { AvatarButton } from './core/AvatarButton';
import { OutreachFlowOverview } from './flow/OutreachFlowOverview';
import { ConfigSections } from './form/ConfigSections';
import styles from './form/form.module.css';
import { useConfigForm, type ConfigForm } from './form/use-config-form';
import { OutreachSmartFillBanner } from './kb-draft/OutreachSmartFillBanner';
import { OutreachCoreFieldsV2 } from './OutreachCoreFieldsV2';
import { OutreachMoreConfigAccordion } from './OutreachMoreConfigAccordion';
import type { OutreachTaskConfigFormProps } from './props';

const SHORT_DESCRIPTION =
  '只需确认名称、发信邮箱（可选）和触达目标画像即可开启工作；其余高阶规则收纳在「更多配置」中随时微调。';
const FULL_DESCRIPTION =
  '设定潜客筛选规则、各渠道执行动作、内容模板和自动化触达计划。潜客回复后系统自动归档沟通记录并通知你跟进。';
/** The validated fields that the short form contains in "更多配置". */
const MORE_CONFIG_FIELDS = [
  'schedule.channels',
  'schedule.linkedin_account_id',
  'prospect.sea_group_ids',
  'schedule.pool_capacity',
  'notification.notify_email',
  'notification.notify_wecom_webhook_url',
  EMAIL_STEP_FIELD_PREFIX,
];

/** The complete form of an assistant. Edits the store's open form; `FormFrame` saves it. */
export function OutreachTaskConfigForm(props: OutreachTaskConfigFormProps) {
  const editor = useOutreachContext((state) => state.editor);
  return editor ? <OpenForm key={editor.key} editor={editor} {...props} /> : null;
}

function OpenForm({ editor, formV2, ...props }: OutreachTaskConfigFormProps & { editor: OutreachEditor }) {
  const { onOptimize, optimizeLoading = false, kbFeedbackSignal = 0, onProspectCountsChange } = props;
  const form = useConfigForm(editor, formV2);
  const { isShort, isNew, readOnly, slots, sources, hasError } = form;
  const setEnabled = useOutreachContext((state) => state.setAgentScheduleEnabled);
  const [isExpanded, setExpanded] = useState(false);
  const [isManagingGroups, setManagingGroups] = useState(false);
  const { prospectTotal } = sources;
  const { selectedSeaGroupTotal } = form;
  useEffect(() => {
    onProspectCountsChange?.({ prospectTotal, selectedSeaGroupTotal });
  }, [onProspectCountsChange, prospectTotal, selectedSeaGroupTotal]);
  const sections = (
    <ConfigSections {...props} form={form} onManageSeaGroups={() => setManagingGroups(true)} />
  );

  return (
    <div className={styles.form} data-outreach-form>
      <header className={styles.head}>
        <h2>{isNew ? '新建触达助手' : '任务配置'}</h2>
        <OutreachAgentStatusControl
          agentId={editor.recordId}
          enabled={slots.schedule.enabled}
          canEdit={!isNew && !readOnly}
          disabled={editor.saving !== null}
          resumeBlockedMessage={slots.schedule.enabled ? null : outreachResumeBlockMessage(slots)}
          onToggle={setEnabled}
        />
      </header>
      <p className={styles.description}>{isShort ? SHORT_DESCRIPTION : FULL_DESCRIPTION}</p>
      {isShort ? null : <OutreachFlowOverview />}
      {!isShort && !readOnly && onOptimize ? (
        <OutreachSmartFillBanner
          variant={isNew ? 'create' : 'optimize'}
          loading={optimizeLoading}
          onPress={onOptimize}
        />
      ) : null}
      {kbFeedbackSignal > 0 ? <OutreachConfigFeedbackBar key={kbFeedbackSignal} /> : null}
      <MailboxesFailure mailboxes={sources.mailboxes} />
      {isShort ? (
        <>
          <CoreFields editor={editor} form={form} emailHighlightNonce={props.emailHighlightNonce ?? 0} />
          <OutreachMoreConfigAccordion
            expanded={isExpanded}
            onToggle={() => setExpanded(!isExpanded)}
            readOnly={readOnly}
            hasError={hasError(...MORE_CONFIG_FIELDS)}
          >
            {sections}
          </OutreachMoreConfigAccordion>
        </>
      ) : (
        <>
          <NameAndAvatar editor={editor} readOnly={readOnly} hasError={hasError('name')} />
          {sections}
        </>
      )}
      {isManagingGroups ? (
        <CustomerSeaGroupManageModal
          onClose={() => setManagingGroups(false)}
          onGroupsChanged={() => void sources.seaGroups.retry()}
        />
      ) : null}
    </div>
  );
}

interface NameAndAvatarProps {
  editor: OutreachEditor;
  readOnly: boolean;
  hasError: boolean;
}
function NameAndAvatar({ editor, readOnly, hasError }: NameAndAvatarProps) {
  const updateForm = useOutreachContext((state) => state.updateForm);
  return (
    <div className={styles.identity} data-field="name">
      <AvatarButton
        avatarUrl={editor.values.form.avatar_url}
        size={64}
        readOnly={readOnly}
        onChange={(avatar_url) => updateForm({ avatar_url })}
      />
      <GeneralFormField
        label="助手名称"
        required
        readOnly={readOnly}
        hasError={hasError}
        errorText="请填写助手名称"
      >
        <GeneralTextInput
          value={editor.values.form.name}
          onChangeText={(name) => updateForm({ name })}
          placeholder="例如：北美LED照明客户触达助手"
          readOnly={readOnly}
        />
      </GeneralFormField>
    </div>
  );
}

interface CoreFieldsProps {
  editor: OutreachEditor;
  form: ConfigForm;
  emailHighlightNonce: number;
}
/** The main fields, which only the short form shows separately. */
function CoreFields({ editor, form, emailHighlightNonce }: CoreFieldsProps) {
  const { slots, hasError, locks, sources, targeting } = form;
  const { schedule, prospect, email } = slots;
  const updateForm = useOutreachContext((state) => state.updateForm);
  const update = useOutreachContext((state) => state.updatePromptSlots);
  const profileModal = useOptionalProfileModal();
  return (
    <OutreachCoreFieldsV2
      name={editor.values.form.name}
      avatarUrl={editor.values.form.avatar_url}
      emailAccountId={schedule.email_account_id}
      emailOptions={loadedData(sources.mailboxes)?.map(toMailboxOption)}
      emailAccountLocked={locks.mailbox}
      emailAccountRebindable={locks.isRebindable}
      onOpenEmailAccounts={() => profileModal?.openProfileModal('outreachAccounts')}
      targetProfileDescription={prospect.target_profile_description}
      signature={email.signature}
      companyName={slots.company.company_name}
      executionMode={schedule.execution_mode === 'full_auto' ? 'full_auto' : 'semi_auto'}
      workdays={schedule.workdays}
      workHours={schedule.work_hours}
      timezone={schedule.timezone}
      agentId={form.agentId}
      seaGroupIds={prospect.sea_group_ids}
      emailHighlightNonce={emailHighlightNonce}
      readOnly={form.readOnly}
      nameError={hasError('name')}
      emailError={hasError('schedule.email_account_id')}
      profileError={hasError('prospect.target_profile_description')}
      signatureError={hasError('email.signature')}
      workdayError={hasError('schedule.workdays')}
      workHoursError={hasError('schedule.work_hours')}
      onPickSignatureImage={form.pickSignatureImage}
      onChangeName={(name) => updateForm({ name })}
      onChangeAvatar={(avatar_url) => updateForm({ avatar_url })}
      onChangeEmailAccount={(id) => update({ schedule: { email_account_id: id } })}
      // Only this mode uses the description, and the short form has no switch for it.
      onChangeTargetProfile={(target_profile_description) =>
        update({ prospect: { target_profile_description, targeting: { ...targeting, mode: 'profile' } } })
      }
      onChangeSignature={form.changeSignature}
      onChangeExecutionMode={(execution_mode) => update({ schedule: { execution_mode } })}
      onChangeWorkHours={(work_hours) => update({ schedule: { work_hours } })}
      onChangeWorkdays={(workdays) => update({ schedule: { workdays } })}
      onChangeTimezone={(timezone) => update({ schedule: { timezone } })}
    />
  );
}
