import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { CustomerTagTabs, type CustomerTagTabsProps } from '.';

type Props = CustomerTagTabsProps<(typeof TABS)[number]>;
const TABS = ['A', 'B', 'C'].map((name) => ({
  key: name,
  label: name,
  content: <input aria-label={`text ${name}`} />,
}));
const front = () => screen.getByRole('tab', { selected: true }).textContent;

/** What the strip reports, in order, when it keeps its list itself and when its owner does. */
it.each(['its own', "its owner's"])('closes and picks tabs of %s list', async (whose) => {
  const told: string[] = [];
  const reports: Props = {
    onActiveKeyChange: (key) => told.push(`active ${key}`),
    onCloseTab: ({ key }) => told.push(`close ${key}`),
    onClose: () => told.push('close all'),
  };
  function Owner() {
    const [tabs, setTabs] = useState(TABS);
    const [key, setKey] = useState<string | null>(null);
    return (
      <CustomerTagTabs
        {...reports}
        tabs={tabs}
        activeKey={key}
        onTabsChange={setTabs}
        onActiveKeyChange={(next) => {
          setKey(next);
          reports.onActiveKeyChange?.(next);
        }}
      />
    );
  }
  render(whose === 'its own' ? <CustomerTagTabs {...reports} defaultTabs={TABS} /> : <Owner />);
  const user = userEvent.setup();
  const close = (name: string) =>
    user.click(screen.getByRole('button', { name: `关闭${name}`, hidden: true }));
  await user.type(screen.getByLabelText('text A'), 'kept');
  await user.click(screen.getByRole('tab', { name: 'C' }));
  await user.click(screen.getByRole('tab', { name: 'A' }));
  expect(screen.getByLabelText<HTMLInputElement>('text A').value).toBe('kept');
  await user.click(screen.getByRole('tab', { name: 'C' }));
  await close('B');
  expect(front()).toBe('C');
  await close('C');
  expect(front()).toBe('A');
  await close('A');
  expect(screen.queryByRole('tab')).toBeNull();
  expect(told.join(', ')).toBe(
    'active A, active C, active A, active C, close B, close C, active A, close A, close all',
  );
});
