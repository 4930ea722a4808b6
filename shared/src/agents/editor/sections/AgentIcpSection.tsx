import { GeneralFormFieldRow } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import { parseCommaTags, serializeCommaTags } from '../../comma-tags';
import {
  AGENT_COMPANY_TYPE_OPTIONS,
  AGENT_COUNTRY_OPTIONS,
  AGENT_HEADCOUNT_OPTIONS,
} from '../../model/options';
import type { AgentIcp } from '../../model/record';
import { AgentFormCollapsibleSection } from '../frame/AgentFormCollapsibleSection';
import type { AgentIcpSectionProps } from '../props';
import { AgentField, AgentTextField } from './AgentField';
import { AgentLeadCountSegment } from './AgentLeadCountSegment';

/** The profile of the companies to search. */
export function AgentIcpSection(props: AgentIcpSectionProps) {
  const { form, updateForm, validation, showErrors, optionalFields = false } = props;
  const { hiddenFields: hidden = {}, lockedFields: locked = {} } = props;
  const { icp = {}, run } = form.prompt_slots;
  const change = (fields: AgentIcp) => updateForm({ prompt_slots: { icp: fields } });
  const fieldProps = (isLocked = false) =>
    isLocked ? { section: { ...props, readOnly: true }, hint: '创建后不能修改' } : { section: props };
  return (
    <AgentFormCollapsibleSection title="目标客户画像" hasError={showErrors && !!validation.sectionErrors.icp}>
      <GeneralFormFieldRow>
        {hidden.countries ? null : (
          <AgentField {...fieldProps(locked.countries)} label="国家/地区" field="icp.countries" required>
            {(state) => (
              <GeneralMultiSelect
                {...state}
                value={parseCommaTags(icp.countries ?? '')}
                options={AGENT_COUNTRY_OPTIONS}
                onChange={(countries) => change({ countries: serializeCommaTags(countries) })}
                placeholder="选择国家或地区"
                allowCustom
                customInputPlaceholder="输入自定义国家或地区，回车确认"
              />
            )}
          </AgentField>
        )}
        <AgentField section={props} label="公司规模" field="icp.headcount_ranges" required={!optionalFields}>
          {(state) => (
            <GeneralMultiSelect
              {...state}
              value={icp.headcount_ranges ?? []}
              options={AGENT_HEADCOUNT_OPTIONS}
              onChange={(headcount_ranges) => change({ headcount_ranges })}
              placeholder="选择公司规模"
            />
          )}
        </AgentField>
      </GeneralFormFieldRow>
      <GeneralFormFieldRow>
        <AgentTextField
          section={props}
          label="采购产品"
          field="icp.purchased_products"
          required={!optionalFields}
          value={icp.purchased_products}
          onChange={(purchased_products) => change({ purchased_products })}
          placeholder="请输入希望挖掘的目标客户的采购产品"
        />
        {hidden.companyTypes ? null : (
          <AgentField
            {...fieldProps(locked.companyTypes)}
            label="公司类型"
            field="icp.company_types"
            required
          >
            {(state) => (
              <GeneralMultiSelect
                {...state}
                value={icp.company_types ?? []}
                options={AGENT_COMPANY_TYPE_OPTIONS}
                onChange={(company_types) => change({ company_types })}
                placeholder="进口商/经销商/贸易商"
                allowCustom
                customInputPlaceholder="输入自定义公司类型，回车确认"
              />
            )}
          </AgentField>
        )}
      </GeneralFormFieldRow>
      <AgentTextField
        section={props}
        label="其他画像描述（可选）"
        hint="描述你想挖掘什么样的客户，以及不想要什么样的客户。例如：行业、年采购额、需具备邮箱联系方式、有独立进口资质；不要制造商和竞争对手等"
        value={icp.extra_description}
        onChange={(extra_description) => change({ extra_description })}
        placeholder="例如：北美地区的LED照明进口商或批发商，需有可联系邮箱..."
        lines={3}
      />
      <AgentField section={props} label="每次找几家" field="run.target_lead_count" required>
        {(state) => (
          <AgentLeadCountSegment
            {...state}
            value={run?.target_lead_count}
            onChange={(target_lead_count) => updateForm({ prompt_slots: { run: { target_lead_count } } })}
          />
        )}
      </AgentField>
    </AgentFormCollapsibleSection>
  );
}
