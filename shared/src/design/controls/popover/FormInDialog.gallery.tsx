import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralChipAddInput } from '../chips';
import { GeneralDateField } from '../date';
import { GeneralFormField, GeneralFormFieldRow, GeneralSearchInput, GeneralTextInput } from '../field';
import { GeneralModal } from '../modal';
import { GeneralMultiSelect, GeneralSelect } from '../select';
import { NextStepButton } from '../step-button';
import { GeneralTimeField } from '../time';

const COUNTRIES = [
  { value: 'DE', label: '德国' },
  { value: 'FR', label: '法国' },
  { value: 'US', label: '美国' },
];
const CYCLES = [
  { value: 'day', label: '每天' },
  { value: 'week', label: '每周' },
  { value: 'month', label: '每月' },
];

function Form() {
  const [open, setOpen] = useState(false);
  const [name, setName] = useState('');
  const [note, setNote] = useState('');
  const [query, setQuery] = useState('');
  const [people, setPeople] = useState<string[]>([]);
  const [cycle, setCycle] = useState('');
  const [countries, setCountries] = useState<string[]>([]);
  const [since, setSince] = useState('');
  const [time, setTime] = useState('');
  return (
    <>
      <NextStepButton text="新建计划" paddingVertical={10} borderRadius={8} onPress={() => setOpen(true)} />
      <GeneralModal
        visible={open}
        onClose={() => setOpen(false)}
        onConfirm={() => setOpen(false)}
        title="新建计划"
        width={560}
        formContent={
          <div style={{ display: 'grid', gap: 16 }}>
            <GeneralFormFieldRow>
              <GeneralFormField label="计划名称" required>
                <GeneralTextInput value={name} onChangeText={setName} placeholder="请输入计划名称" />
              </GeneralFormField>
              <GeneralFormField label="周期">
                <GeneralSelect value={cycle} options={CYCLES} onChange={setCycle} />
              </GeneralFormField>
            </GeneralFormFieldRow>
            <GeneralFormField label="目标国家">
              <GeneralMultiSelect value={countries} options={COUNTRIES} onChange={setCountries} allowCustom />
            </GeneralFormField>
            <GeneralFormFieldRow>
              <GeneralFormField label="开始日期">
                <GeneralDateField value={since} onChange={setSince} />
              </GeneralFormField>
              <GeneralTimeField label="发送时间" value={time} onChange={setTime} fullWidth />
            </GeneralFormFieldRow>
            <GeneralFormField label="收件人">
              <GeneralChipAddInput
                values={people}
                placeholder="输入邮箱"
                onAdd={(text) => setPeople((current) => [...new Set([...current, text])])}
                onRemove={(text) => setPeople((current) => current.filter((person) => person !== text))}
              />
            </GeneralFormField>
            <GeneralFormField label="关联公司">
              <GeneralSearchInput value={query} onChangeText={setQuery} placeholder="搜索公司" />
            </GeneralFormField>
            <GeneralFormField label="备注">
              <GeneralTextInput value={note} onChangeText={setNote} multiline autoGrow placeholder="可不填" />
            </GeneralFormField>
            <output hidden>
              {[name, cycle, countries.join('、'), since, time, people.join('、'), query, note].join(' | ')}
            </output>
          </div>
        }
      />
    </>
  );
}

const gallery: GalleryEntry = {
  title: '对话框中的表单',
  states: { 只用键盘也能填完: () => <Form /> },
};
export default gallery;
