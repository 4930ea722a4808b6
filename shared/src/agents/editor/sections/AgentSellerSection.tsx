import { GeneralFormFieldRow } from '@/design/controls/field';
import type { AgentPromptSlots } from '../../model/record';
import { AgentFormCollapsibleSection } from '../frame/AgentFormCollapsibleSection';
import type { AgentSellerSectionProps } from '../props';
import { AgentTextField } from './AgentField';

const STRENGTHS = '公司优势/产品卖点';
const EXAMPLE = `1. 拥有自主研发团队，年产能500万套
2. 通过CE、RoHS、FCC等国际认证
3. 主要出口市场：北美、欧洲、澳洲
4. 提供OEM/ODM定制服务`;

/** The user's company and products. */
export function AgentSellerSection(props: AgentSellerSectionProps) {
  const { form, updateForm, validation, showErrors, hideCompanyName, hideMainProducts } = props;
  const { seller = {} } = form.prompt_slots;
  const change = (fields: AgentPromptSlots['seller']) => updateForm({ prompt_slots: { seller: fields } });
  const hidesBoth = hideCompanyName && hideMainProducts;
  return (
    <AgentFormCollapsibleSection
      title={hidesBoth ? STRENGTHS : '您的公司与产品信息'}
      hasError={showErrors && !!validation.sectionErrors.seller}
    >
      {hidesBoth ? null : (
        <GeneralFormFieldRow>
          {hideCompanyName ? null : (
            <AgentTextField
              section={props}
              label="公司名称"
              field="seller.company_name"
              required
              value={seller.company_name}
              onChange={(company_name) => change({ company_name })}
              placeholder="请填写您的公司名称"
            />
          )}
          {hideMainProducts ? null : (
            <AgentTextField
              section={props}
              label="主营产品"
              field="seller.main_products"
              required
              value={seller.main_products}
              onChange={(main_products) => change({ main_products })}
              placeholder="请填写您的主营产品"
            />
          )}
        </GeneralFormFieldRow>
      )}
      <AgentTextField
        section={props}
        label={`${STRENGTHS}（可选）`}
        value={seller.selling_points}
        onChange={(selling_points) => change({ selling_points })}
        placeholder={EXAMPLE}
        lines={4}
      />
    </AgentFormCollapsibleSection>
  );
}
