import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { GeneralChipAddInput } from '../chips';
import { GeneralModal } from '../modal';
import { NextStepButton } from '../step-button';
import { GeneralFormField, GeneralFormFieldRow, GeneralSearchInput, GeneralTextInput } from '.';

function Form({ onSend }: { onSend: (form: unknown) => void }) {
  const [name, setName] = useState('');
  const [people, setPeople] = useState<string[]>([]);
  const [query, setQuery] = useState('');
  return (
    <>
      <GeneralFormField label="公司" required hasError={name === ''} errorText="请填写公司">
        <GeneralTextInput value={name} onChangeText={setName} />
      </GeneralFormField>
      <GeneralFormField label="收件人">
        <GeneralChipAddInput
          values={people}
          onAdd={(text) => setPeople((now) => [...now, text])}
          onRemove={(text) => setPeople((now) => now.filter((person) => person !== text))}
        />
      </GeneralFormField>
      <GeneralSearchInput value={query} onChangeText={setQuery} placeholder="搜索" />
      <NextStepButton text="提交" disabled={!name} onPress={() => onSend({ name, people, query })} />
    </>
  );
}

it('can be filled in and submitted by keyboard; every field has an accessible name', async () => {
  const user = userEvent.setup();
  const onSend = vi.fn<(form: unknown) => void>();
  render(<Form onSend={onSend} />);
  expect(screen.getByRole('textbox', { name: '公司', description: '请填写公司' })).toBeTruthy();
  await user.tab();
  await user.keyboard('海川');
  await user.tab();
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: '收件人' }));
  await user.keyboard('a@x.cn,b@x.cn{Enter}c@x.cn');
  await user.tab();
  if (document.activeElement?.tagName !== 'INPUT') await user.tab();
  await user.keyboard('椅子');
  await user.tab();
  await user.keyboard('{Enter}');
  expect(document.activeElement?.getAttribute('aria-label')).toBe('搜索');
  await user.keyboard('桌子');
  await user.tab();
  await user.tab();
  await user.keyboard(' ');
  expect(onSend).toHaveBeenCalledWith({
    name: '海川',
    people: ['a@x.cn', 'b@x.cn', 'c@x.cn'],
    query: '桌子',
  });
});

it('clears the search on the first Escape and closes the dialog on the second', async () => {
  const user = userEvent.setup();
  const onClose = vi.fn<() => void>();
  function Picker() {
    const [query, setQuery] = useState('');
    const search = <GeneralSearchInput value={query} onChangeText={setQuery} placeholder="搜索" />;
    return <GeneralModal visible title="选择潜客" onClose={onClose} formContent={search} />;
  }
  render(<Picker />);
  const box = screen.getByRole<HTMLInputElement>('textbox', { name: '搜索' });
  await user.type(box, 'Nord{Escape}');
  expect([box.value, onClose.mock.calls.length]).toEqual(['', 0]);
  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});

const row = (hasCountry: boolean) => (
  <GeneralFormFieldRow>
    {hasCountry ? <input aria-label="国家" /> : null}
    <input aria-label="产品" />
  </GeneralFormFieldRow>
);

it('a field in a row keeps the focus when a field before it appears', () => {
  const { rerender } = render(row(false));
  const product = screen.getByLabelText('产品');
  product.focus();
  rerender(row(true));
  expect(document.activeElement).toBe(product);
});
