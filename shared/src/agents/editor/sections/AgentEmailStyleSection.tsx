import { GeneralFormFieldRow } from '@/design/controls/field';
import { GeneralSelect } from '@/design/controls/select';
import { isEmailStyleEnabled, normalizeAgentEmailLength } from '../../model/email-style';
import {
  AGENT_EMAIL_LANGUAGE_OPTIONS,
  AGENT_EMAIL_LENGTH_OPTIONS,
  DEFAULT_AGENT_EMAIL_LENGTH,
  GRADE_LABELS,
} from '../../model/options';
import type { AgentPromptSlots } from '../../model/record';
import { AgentFormCollapsibleSection } from '../frame/AgentFormCollapsibleSection';
import { AgentFormFeatureToggle } from '../frame/AgentFormFeatureToggle';
import type { AgentContactSectionProps } from '../props';
import { AgentField, AgentTextField } from './AgentField';

/** Whether to draft a first mail to the found companies, and in which style. */
export function AgentEmailStyleSection(props: AgentContactSectionProps) {
  const { form, updateForm, validation, showErrors, readOnly = false, optionalFields = false } = props;
  const { email_style: style = {} } = form.prompt_slots;
  const change = (fields: AgentPromptSlots['email_style']) =>
    updateForm({ prompt_slots: { email_style: fields } });
  const isOn = isEmailStyleEnabled(form.prompt_slots);
  const length = normalizeAgentEmailLength(style.max_words);
  const required = !optionalFields;
  return (
    <AgentFormCollapsibleSection
      title="开发信配置"
      hasError={showErrors && !!validation.sectionErrors.email_style}
    >
      <AgentFormFeatureToggle
        label="是否生成开发信"
        enabled={isOn}
        readOnly={readOnly}
        onToggle={() => {
          if (isOn) change({ enabled: false });
          else change({ enabled: true, ...(length ? {} : { max_words: DEFAULT_AGENT_EMAIL_LENGTH }) });
        }}
      />
      {isOn ? (
        <>
          <AgentTextField
            section={props}
            label="客户筛选"
            field="email_style.outreach_target"
            required={required}
            hint="描述什么条件的客户成为开发目标，为其撰写开发信。"
            value={style.outreach_target}
            onChange={(outreach_target) => change({ outreach_target })}
            placeholder={`例：优先级为"${GRADE_LABELS.p1}"的客户`}
          />
          <GeneralFormFieldRow>
            <AgentField section={props} label="开发信语言" field="email_style.language" required={required}>
              {(state) => (
                <GeneralSelect
                  {...state}
                  value={style.language}
                  options={AGENT_EMAIL_LANGUAGE_OPTIONS}
                  onChange={(language) => change({ language })}
                  placeholder="输入并选择语言"
                />
              )}
            </AgentField>
            <AgentField section={props} label="开发信长度" field="email_style.max_words" required={required}>
              {(state) => (
                <GeneralSelect
                  {...state}
                  value={length ?? DEFAULT_AGENT_EMAIL_LENGTH}
                  options={AGENT_EMAIL_LENGTH_OPTIONS}
                  onChange={(max_words) => change({ max_words })}
                />
              )}
            </AgentField>
          </GeneralFormFieldRow>
          <AgentTextField
            section={props}
            label="语气与结构偏好"
            field="email_style.tone_notes"
            required={required}
            value={style.tone_notes}
            onChange={(tone_notes) => change({ tone_notes })}
            placeholder="例：专业且友好的语气，直奔主题，避免冗长的寒暄和复杂的长句。"
          />
        </>
      ) : null}
    </AgentFormCollapsibleSection>
  );
}
