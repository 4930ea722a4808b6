import type { Ref } from 'react';
import { memoSection } from '@/agents/editor/memo-section';
import { AgentFormCollapsibleSection } from '@/agents/editor/frame/AgentFormCollapsibleSection';
import type { AgentSectionProps } from '@/agents/editor/props';
import { AGENT_COPY } from '@/agents/model/texts';
import { AGENT_COMPANY_TYPE_OPTIONS, AGENT_COUNTRY_OPTIONS } from '@/agents/model/options';
import type { AcquisitionAgent } from '@/agents/model/record';
import {
  AgentContactPolicySection,
  AgentEmailStyleSection,
  AgentIcpSection,
  AgentPrioritySection,
  AgentSellerSection,
  ScheduleSettingsForm,
} from '@/agents/shared-parts';
import { toUserMessage } from '@/core/errors';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { GeneralMultiSelect } from '@/design/controls/select';
import { splitValues } from '../rules/card';
import styles from './conditions.module.css';
import type { useScheduleForm } from './use-schedule-form';

/** Shown in `LockedConditions` instead. */
const LOCKED_ICP_FIELDS = { countries: true, companyTypes: true };

// A section re-renders only when the parts of the form named here change.
// `optionalFields` does not mark fields as required, because an audience can be created without them.
const Seller = memoSection(
  (props) => <AgentSellerSection {...props} hideCompanyName hideMainProducts />,
  'seller',
);
const Icp = memoSection(
  (props) => <AgentIcpSection {...props} hiddenFields={LOCKED_ICP_FIELDS} optionalFields />,
  'icp',
  'run',
);
const Contacts = memoSection(
  (props) => <AgentContactPolicySection {...props} optionalFields />,
  'contact_policy',
);
const Priority = memoSection(AgentPrioritySection, 'priority');
const EmailStyle = memoSection(
  (props) => <AgentEmailStyleSection {...props} optionalFields />,
  'email_style',
);

interface Props {
  /** The stored audience, for the locked conditions. */
  agent: AcquisitionAgent;
  section: AgentSectionProps;
  schedule: ReturnType<typeof useScheduleForm>;
  scheduleRef: Ref<HTMLDivElement>;
  isScheduleOpen: boolean;
  onScheduleOpenChange: (isOpen: boolean) => void;
  /** Null: not possible now. */
  onClone: (() => void) | null;
}

/** The form for an audience's conditions: those that cannot be changed, the others, and the schedule. */
export const ConditionFields = ({ agent, section, schedule, onClone, ...props }: Props) => (
  <div className={styles.fields}>
    <div className={styles.notice}>
      <p>
        国家、产品、公司类型创建后不能修改，这样这个客群里的客户始终是同一类。想换一批客户，请新建一个客群。
      </p>
      <Button size="small" disabled={!onClone} onClick={() => onClone?.()}>
        基于此客群新建
      </Button>
    </div>
    <LockedConditions agent={agent} />
    <Seller {...section} />
    <Icp {...section} />
    <Contacts {...section} />
    <Priority {...section} />
    <EmailStyle {...section} />
    <div ref={props.scheduleRef}>
      <AgentFormCollapsibleSection
        title={AGENT_COPY.autoRun}
        expanded={props.isScheduleOpen}
        onExpandedChange={props.onScheduleOpenChange}
      >
        <ScheduleSection agentId={agent.id} schedule={schedule} showErrors={section.showErrors} />
      </AgentFormCollapsibleSection>
    </div>
  </div>
);

const noop = () => {};
const LOCKED_FIELD = { required: true, helperText: '创建后不能修改' };

function LockedConditions({ agent: { prompt_slots: { icp, seller } = {} } }: { agent: AcquisitionAgent }) {
  const countries = [...new Set(splitValues(icp?.countries))];
  return (
    <AgentFormCollapsibleSection title="已锁定条件">
      <GeneralFormField {...LOCKED_FIELD} label="目标国家 / 地区">
        <GeneralMultiSelect readOnly value={countries} options={AGENT_COUNTRY_OPTIONS} onChange={noop} />
      </GeneralFormField>
      <GeneralFormField {...LOCKED_FIELD} label="主营产品">
        <GeneralTextInput readOnly value={seller?.main_products?.trim() ?? ''} onChangeText={noop} />
      </GeneralFormField>
      <GeneralFormField {...LOCKED_FIELD} label="公司类型">
        <GeneralMultiSelect
          readOnly
          value={(icp?.company_types ?? []).filter(Boolean)}
          options={AGENT_COMPANY_TYPE_OPTIONS}
          onChange={noop}
        />
      </GeneralFormField>
    </AgentFormCollapsibleSection>
  );
}

function ScheduleSection({
  agentId,
  schedule: { value, failure, retry, change },
  showErrors,
}: {
  agentId: number;
  schedule: Props['schedule'];
  showErrors: boolean;
}) {
  if (value)
    return <ScheduleSettingsForm form={value} onChange={change} agentId={agentId} showErrors={showErrors} />;
  if (!failure) return <Spinner size={20} />;
  return (
    <LoadFailure
      text={toUserMessage(failure, { fallback: '自动运行设置加载失败' }).message}
      onRetry={retry}
    />
  );
}
