import { ChevronDown, ChevronUp } from 'lucide-react';
import { useRef } from 'react';
import { AGENT_COPY } from '@/agents/model/texts';
import { AGENT_COUNTRY_OPTIONS, AGENT_HEADCOUNT_OPTIONS } from '@/agents/model/options';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import {
  COMPANY_TYPE_OPTIONS,
  derivedNameOf,
  missingFieldsOf,
  nameOf,
  type AudienceForm,
} from './audience-form';
import page from './create.module.css';
import type { AudiencePreset } from './presets';
import styles from './manual-form.module.css';

const NAME_MAX = 40;
const REQUIRED = { required: true, requiredMark: '必填', hintBeside: true };

interface Props {
  form: AudienceForm;
  onChange: (change: Partial<AudienceForm>) => void;
  appliedPreset: AudiencePreset | undefined;
  isMoreOpen: boolean;
  onToggleMore: () => void;
  /** Shows the errors of incomplete fields. */
  showsErrors: boolean;
  isStarting: boolean;
  onStart: () => void;
}

/** The form with the required conditions, the name and optional details. */
export function ManualForm(props: Props) {
  const { form, onChange, appliedPreset, isMoreOpen, showsErrors, isStarting } = props;
  const presetTitle = appliedPreset?.title?.trim();
  const missing = missingFieldsOf(form);
  const box = useRef<HTMLElement>(null);
  const start = () => {
    props.onStart();
    // On every attempt, since the invalid field may be scrolled out of view.
    requestAnimationFrame(() => box.current?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus());
  };
  const hasError = (field: keyof typeof missing) => showsErrors && missing[field];
  return (
    // `data-undo-fills`: Ctrl+Z reverts a preset that was filled in.
    <section ref={box} className={page.card} aria-labelledby="audience-by-hand" data-undo-fills>
      <header className={page.cardHead}>
        <h2 id="audience-by-hand">手动填写</h2>
        <p>已经清楚要找谁？直接填 3 项就能开始</p>
      </header>
      <GeneralFormField
        {...REQUIRED}
        label="目标国家 / 地区"
        helperText="可多选"
        hasError={hasError('countries')}
        errorText="请至少选择一个国家/地区"
      >
        <GeneralMultiSelect
          value={form.countries}
          options={AGENT_COUNTRY_OPTIONS}
          onChange={(countries) => onChange({ countries })}
          placeholder="选择国家 / 地区"
          allowCustom
          customInputPlaceholder="输入自定义国家/地区，回车确认"
          hasError={hasError('countries')}
        />
      </GeneralFormField>
      <GeneralFormField
        {...REQUIRED}
        label="你卖什么产品"
        helperText={
          appliedPreset && (
            <span className={styles.applied}>
              {presetTitle ? `已填入「${presetTitle}」· 可自由增删修改` : '已填入 · 可自由增删修改'}
            </span>
          )
        }
        hasError={hasError('product')}
        errorText="请填写你卖什么产品"
      >
        <GeneralTextInput
          value={form.product}
          onChangeText={(product) => onChange({ product })}
          placeholder="例如：定制纸袋、礼品袋"
          multiline
          numberOfLines={2}
          minHeight={56}
          paddingVertical={8}
        />
      </GeneralFormField>
      <GeneralFormField
        {...REQUIRED}
        label="找哪类公司"
        hasError={hasError('companyTypes')}
        errorText="请至少选择一个公司类型"
      >
        <GeneralMultiSelect
          value={form.companyTypes}
          options={COMPANY_TYPE_OPTIONS}
          onChange={(companyTypes) => onChange({ companyTypes })}
          placeholder="选择公司类型"
          allowCustom
          customInputPlaceholder="输入自定义公司类型，回车确认"
          hasError={hasError('companyTypes')}
        />
      </GeneralFormField>
      <GeneralFormField
        required
        label="客群名称"
        hintBeside
        helperText="必填 · 已按条件生成，可修改"
        hasError={hasError('name')}
        errorText="请填写客群名称"
      >
        <GeneralTextInput
          value={nameOf(form)}
          onChangeText={(name) => onChange({ name })}
          placeholder={derivedNameOf(form)}
          maxLength={NAME_MAX}
        />
      </GeneralFormField>

      <button
        type="button"
        className={styles.detailsToggle}
        aria-expanded={isMoreOpen}
        onClick={props.onToggleMore}
      >
        <b>补充信息</b>
        <span className="sw-one-line">选填 · 公司规模、对方采购的产品、其他要求</span>
        {isMoreOpen ? <ChevronUp size={16} aria-hidden /> : <ChevronDown size={16} aria-hidden />}
      </button>
      {isMoreOpen ? <Details form={form} onChange={onChange} /> : null}
      <Button
        tone="primary"
        className={styles.start}
        disabled={isStarting}
        aria-busy={isStarting || undefined}
        onClick={start}
      >
        {isStarting ? '创建中…' : AGENT_COPY.start}
      </Button>
    </section>
  );
}

const LONG = { multiline: true, numberOfLines: 3, minHeight: 72, paddingVertical: 8 };

const Details = ({ form, onChange }: Pick<Props, 'form' | 'onChange'>) => (
  <>
    <GeneralFormField label="产品优势 / 卖点">
      <GeneralTextInput
        {...LONG}
        value={form.sellingPoints}
        onChangeText={(sellingPoints) => onChange({ sellingPoints })}
        placeholder="例如：FSC 认证、7 天打样、支持 OEM/ODM"
      />
    </GeneralFormField>
    <GeneralFormField label="目标客户规模">
      <GeneralMultiSelect
        value={form.headcountRanges}
        options={AGENT_HEADCOUNT_OPTIONS}
        onChange={(headcountRanges) => onChange({ headcountRanges })}
        placeholder="选择公司规模"
      />
    </GeneralFormField>
    <GeneralFormField label="目标画像描述补充">
      <GeneralTextInput
        {...LONG}
        value={form.extraDescription}
        onChangeText={(extraDescription) => onChange({ extraDescription })}
        placeholder="例如：优先有自有品牌、近一年有进口记录"
      />
    </GeneralFormField>
  </>
);
