import { GeneralFormFieldRow } from '@/design/controls/field';
import { GeneralMultiSelect, GeneralSelect } from '@/design/controls/select';
import { PointsCoin } from '@/design/icons-product';
import { contactPolicyAcceptsEmail, isContactPolicyEnabled } from '../../model/contact-policy';
import {
  AGENT_CONTACT_CHANNEL_OPTIONS,
  AGENT_EMAIL_VERIFICATION_OPTIONS,
  AGENT_GENERIC_EMAIL_OPTIONS,
  AGENT_TARGET_TITLE_OPTIONS,
} from '../../model/options';
import type { AgentPromptSlots } from '../../model/record';
import { CONTACTS_SURCHARGE } from '../../model/run-cost';
import { AgentFormCollapsibleSection } from '../frame/AgentFormCollapsibleSection';
import { AgentFormFeatureToggle } from '../frame/AgentFormFeatureToggle';
import type { AgentContactSectionProps } from '../props';
import { AgentField } from './AgentField';

/** Whether to search key contacts of each company, and which. */
export function AgentContactPolicySection(props: AgentContactSectionProps) {
  const { form, updateForm, validation, showErrors, readOnly = false, optionalFields = false } = props;
  const { contact_policy: policy = {} } = form.prompt_slots;
  const change = (fields: AgentPromptSlots['contact_policy']) =>
    updateForm({ prompt_slots: { contact_policy: fields } });
  const isOn = isContactPolicyEnabled(form.prompt_slots);
  return (
    <AgentFormCollapsibleSection
      title="联系方式偏好"
      hasError={showErrors && !!validation.sectionErrors.contact_policy}
    >
      <AgentFormFeatureToggle
        label="是否查找关键联系人"
        enabled={isOn}
        readOnly={readOnly}
        onToggle={() => change({ enabled: !isOn })}
        extraInfo={
          <>
            额外收取：{CONTACTS_SURCHARGE} <PointsCoin size={14} /> /
            家公司，若未查找到关键联系人，不扣除小鱼干
          </>
        }
      />
      {isOn ? (
        <>
          <AgentField section={props} label="目标联系人职位（可选）">
            {(state) => (
              <GeneralMultiSelect
                {...state}
                value={policy.target_titles ?? []}
                options={AGENT_TARGET_TITLE_OPTIONS}
                onChange={(target_titles) => change({ target_titles })}
                placeholder="选择联系人的职位，不选代表不做过滤"
                allowCustom
                customInputPlaceholder="输入自定义职位，回车确认"
              />
            )}
          </AgentField>
          <AgentField
            section={props}
            label="目标联系方式类型"
            field="contact_policy.accepted_channels"
            required={!optionalFields}
          >
            {(state) => (
              <GeneralMultiSelect
                {...state}
                value={policy.accepted_channels ?? []}
                options={AGENT_CONTACT_CHANNEL_OPTIONS}
                onChange={(accepted_channels) => change({ accepted_channels })}
                placeholder="选择联系方式"
              />
            )}
          </AgentField>
        </>
      ) : null}
      {isOn && contactPolicyAcceptsEmail(form.prompt_slots) ? (
        <GeneralFormFieldRow>
          <AgentField
            section={props}
            label="是否接受通用邮箱"
            field="contact_policy.allow_generic_email"
            required={!optionalFields}
          >
            {(state) => (
              <GeneralSelect
                {...state}
                value={policy.allow_generic_email?.toString()}
                options={AGENT_GENERIC_EMAIL_OPTIONS}
                onChange={(answer) => change({ allow_generic_email: answer === 'true' })}
              />
            )}
          </AgentField>
          <AgentField
            section={props}
            label="是否需要验证邮箱"
            field="contact_policy.email_verification"
            required={!optionalFields}
          >
            {(state) => (
              <GeneralSelect
                {...state}
                value={policy.email_verification}
                options={AGENT_EMAIL_VERIFICATION_OPTIONS}
                onChange={(email_verification) => change({ email_verification })}
              />
            )}
          </AgentField>
        </GeneralFormFieldRow>
      ) : null}
    </AgentFormCollapsibleSection>
  );
}
