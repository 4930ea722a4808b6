/*
 * Shows a plan form for the gallery: filled, empty, saving, after a failed save, and as a notice
 * while it loads or cannot load. One starting name decides whether all the fields begin filled or
 * blank. Submitting stores nothing; it only turns on the check for a missing name.
 */
import { useState, type ReactNode } from 'react';
import { Button } from '../controls/button';
import { GeneralChipAddInput } from '../controls/chips';
import { GeneralFormField, GeneralFormFieldRow, GeneralTextInput } from '../controls/field';
import { LoadFailure, LoadingComponent } from '../controls/loading';
import { GeneralSelect } from '../controls/select';
import type { GalleryEntry } from '../gallery-entry';
import { ContentCard } from './ContentCard';
import { Form } from './Form';

/**
 * The label is also the value, so the state of a select holds the very text that is shown, and a
 * starting value must match one of these labels exactly.
 */
const choices = (...labels: string[]) => labels.map((label) => ({ value: label, label }));
const MARKETS = choices('德国', '法国', '西班牙');
const LANGUAGES = choices('德语', '法语', '英语');

/**
 * `first` is read only on mount, as the starting value of the state; `failure` and `isSaving` take
 * effect on each render.
 */
function Plan({ first = '', failure, isSaving }: { first?: string; failure?: string; isSaving?: boolean }) {
  const [name, setName] = useState(first);
  // An empty `first` yields '' here, so nothing is chosen; any other name yields the market.
  const [market, setMarket] = useState(first && '德国');
  const [language, setLanguage] = useState(first && '德语');
  const [products, setProducts] = useState(first ? ['LED 吸顶灯', '户外壁灯'] : []);
  // Stays true after the first submit, so from then on the error follows the name as it is typed.
  const [wasSent, setSent] = useState(false);
  // A name of spaces counts as missing. Before the first submit an empty name shows no error, so a
  // blank form does not open in red.
  const isMissing = wasSent && !name.trim();
  // Adding a product that is already listed returns the same array, which keeps the entries
  // unique; removal filters by text and relies on that.
  return (
    <Form
      onSubmit={() => setSent(true)}
      failure={failure}
      buttons={
        <>
          <Button>取消</Button>
          <Button type="submit" tone="primary" disabled={isSaving}>
            {isSaving ? '保存中...' : '保存计划'}
          </Button>
        </>
      }
    >
      <GeneralFormField label="计划名称" required hasError={isMissing} errorText="请输入计划名称">
        <GeneralTextInput
          value={name}
          onChangeText={setName}
          placeholder="例如：德国灯具进口商"
          hasError={isMissing}
        />
      </GeneralFormField>
      <GeneralFormFieldRow>
        <GeneralFormField label="目标市场">
          <GeneralSelect value={market} options={MARKETS} onChange={setMarket} />
        </GeneralFormField>
        <GeneralFormField label="开发信语言">
          <GeneralSelect value={language} options={LANGUAGES} onChange={setLanguage} />
        </GeneralFormField>
      </GeneralFormFieldRow>
      <GeneralFormField label="主营产品" helperText="助手按这些产品找买家">
        <GeneralChipAddInput
          values={products}
          placeholder="输入产品"
          ariaLabel="主营产品"
          onAdd={(text) => setProducts((current) => (current.includes(text) ? current : [...current, text]))}
          onRemove={(text) => setProducts((current) => current.filter((product) => product !== text))}
        />
      </GeneralFormField>
    </Form>
  );
}
/**
 * Limits the width to 560 px and gives the notices the same titled card as the form.
 */
const card = (content: ReactNode) => (
  <div style={{ maxWidth: 560 }}>
    <ContentCard title="开发计划">{content}</ContentCard>
  </div>
);

export default {
  title: '表单',
  wide: 'half',
  states: {
    有内容: card(<Plan first="德国灯具进口商" />),
    空: card(<Plan />),
    保存中: card(<Plan first="德国灯具进口商" isSaving />),
    保存失败: card(<Plan first="德国灯具进口商" failure="未能保存：同名计划已存在" />),
    加载中: card(<LoadingComponent isModal={false} displayText="开发计划加载中..." />),
    加载失败: card(<LoadFailure fills text="开发计划加载失败" onRetry={() => {}} />),
  },
} satisfies GalleryEntry;
