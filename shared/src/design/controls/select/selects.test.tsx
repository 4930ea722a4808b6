import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { GeneralModal } from '../modal';
import { GeneralMultiSelect, type GeneralMultiSelectProps } from './GeneralMultiSelect';
import { GeneralSelect } from './GeneralSelect';

const FRUIT = [
  { value: 'apple', label: '苹果' },
  { value: 'grape', label: '葡萄' },
  { value: 'pear', label: '梨' },
];
const combobox = () => screen.getByRole('combobox');
const isOpen = () => combobox().getAttribute('aria-expanded') === 'true';
const active = () => {
  const id = (document.activeElement ?? combobox()).getAttribute('aria-activedescendant');
  return id ? document.getElementById(id)?.textContent : null;
};

describe('GeneralSelect', () => {
  it('can be used by keyboard; holding Enter opens the list without selecting', async () => {
    const user = userEvent.setup();
    const onChange = vi.fn<(value: string) => void>();
    render(<GeneralSelect value="grape" options={FRUIT} onChange={onChange} />);
    await user.tab();
    await user.keyboard('{Enter>3/}');
    expect([isOpen(), active(), onChange.mock.calls.length]).toEqual([true, '葡萄', 0]);
    await user.keyboard('{ArrowDown}{ArrowDown}{Enter}');
    expect(onChange.mock.calls).toEqual([['apple']]);
    expect([isOpen(), document.activeElement]).toEqual([false, combobox()]);
    await user.keyboard('{ArrowUp}');
    expect(active()).toBe('葡萄');
    await user.keyboard('l');
    expect(active()).toBe('梨');
    await user.tab();
    expect(isOpen()).toBe(false);
  });

  it('shows the placeholder for an unknown value, and does not open when disabled or read-only', async () => {
    const user = userEvent.setup();
    const { rerender } = render(<GeneralSelect value="kiwi" options={FRUIT} onChange={() => {}} disabled />);
    expect(combobox().textContent).toBe('请选择');
    await user.click(combobox());
    expect(screen.queryByRole('listbox')).toBeNull();
    rerender(<GeneralSelect value="kiwi" options={FRUIT} onChange={() => {}} readOnly />);
    expect(screen.getByText('—')).toBeTruthy();
  });
});

it('opens a long list at the selected row and renders only nearby rows', async () => {
  const many = Array.from({ length: 5000 }, (_, index) => ({ value: `${index}`, label: `编码 ${index}` }));
  render(<GeneralSelect value="3000" options={many} onChange={() => {}} />);
  await userEvent.click(combobox());
  fireEvent.scroll(screen.getByRole('listbox'));
  expect(active()).toBe('编码 3000');
  expect(screen.getAllByRole('option').length).toBeLessThan(100);
});

it('closes the list on the first Escape and the dialog on the second', async () => {
  const user = userEvent.setup();
  const onClose = vi.fn<() => void>();
  render(
    <GeneralModal
      visible
      onClose={onClose}
      title="计划"
      formContent={<GeneralSelect value="" options={FRUIT} onChange={() => {}} />}
    />,
  );
  await user.click(combobox());
  await user.keyboard('{Escape}');
  expect([isOpen(), onClose.mock.calls.length]).toEqual([false, 0]);
  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledTimes(1);
});

const rows = () => within(screen.getByRole('listbox')).queryAllByRole('option').length;

describe('GeneralMultiSelect', () => {
  const onChange = vi.fn<(value: string[]) => void>();
  function Live({ value: first = [], ...rest }: Partial<GeneralMultiSelectProps>) {
    const [value, setValue] = useState(first);
    return (
      <GeneralMultiSelect
        options={FRUIT}
        {...rest}
        value={value}
        onChange={(next) => {
          onChange(next);
          setValue(next);
        }}
      />
    );
  }

  it('filters while typing, toggles the highlighted row on Enter, and clears the search on closing', async () => {
    const user = userEvent.setup();
    render(<Live value={['pear', '自填']} />);
    await user.click(combobox());
    await user.keyboard('AP');
    expect([rows(), active()]).toEqual([2, '苹果']);
    await user.keyboard('{Enter}');
    expect(onChange).toHaveBeenLastCalledWith(['pear', '自填', 'apple']);
    await user.click(screen.getByRole('button', { name: '全选当前列表' }));
    expect(onChange).toHaveBeenLastCalledWith(['pear', '自填', 'apple', 'grape']);
    await user.click(screen.getByRole('button', { name: '取消全选当前列表' }));
    expect(onChange).toHaveBeenLastCalledWith(['pear', '自填']);
    await user.keyboard('x');
    expect([screen.queryByText('无匹配选项') !== null, screen.queryByText('全选')]).toEqual([true, null]);
    await user.keyboard('{Escape}');
    await user.click(combobox());
    expect(rows()).toBe(3);
  });

  it('toggles a row on Space, except in the search box', async () => {
    const user = userEvent.setup();
    render(<Live />);
    await user.click(combobox());
    onChange.mockClear();
    await user.keyboard(' ');
    expect(onChange).not.toHaveBeenCalled();
    combobox().focus();
    await user.keyboard(' ');
    expect(onChange.mock.calls).toEqual([[['apple']]]);
    expect(isOpen()).toBe(true);
  });

  it('ignores keys during a composition', async () => {
    const user = userEvent.setup();
    render(<Live />);
    await user.click(combobox());
    const search = screen.getByLabelText('搜索选项');
    onChange.mockClear();
    fireEvent.compositionStart(search);
    fireEvent.change(search, { target: { value: 'li' } });
    for (const key of ['ArrowDown', 'Enter', 'Escape']) fireEvent.keyDown(search, { key, keyCode: 229 });
    expect([rows(), active(), isOpen(), onChange.mock.calls.length]).toEqual([3, '苹果', true, 0]);
    fireEvent.change(search, { target: { value: '梨' } });
    fireEvent.compositionEnd(search);
    expect([rows(), active()]).toEqual([1, '梨']);
  });

  it('adds a custom entry once, on Enter or blur, and removes it by its chip', async () => {
    const user = userEvent.setup();
    onChange.mockClear();
    render(<Live allowCustom />);
    await user.click(combobox());
    const box = screen.getByPlaceholderText('输入自定义项，回车确认');
    await user.type(box, ' 山竹 {Enter}山竹{Enter}榴莲');
    await user.click(screen.getByRole('button', { name: '关闭选项列表' }));
    expect(onChange).toHaveBeenLastCalledWith(['山竹', '榴莲']);
    expect(onChange).toHaveBeenCalledTimes(2);
    await user.click(screen.getByRole('button', { name: '移除山竹' }));
    expect(onChange).toHaveBeenLastCalledWith(['榴莲']);
    expect(isOpen()).toBe(false);
    await user.click(combobox());
    await user.click(screen.getByPlaceholderText('输入自定义项，回车确认'));
    await user.paste('Star fruit\r\n榴莲\r\n杨桃\r\n');
    expect(onChange).toHaveBeenLastCalledWith(['榴莲', 'Star fruit', '杨桃']);
  });
});
