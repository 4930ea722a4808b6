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
const selectedTab = () => screen.getByRole('tab', { selected: true }).textContent;

it.each(['uncontrolled', 'controlled'])('%s: selects and closes tabs and reports it', async (mode) => {
  const events: string[] = [];
  const reports: Props = {
    onActiveKeyChange: (key) => events.push(`active ${key}`),
    onCloseTab: ({ key }) => events.push(`close ${key}`),
    onClose: () => events.push('close all'),
  };
  function Controlled() {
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
  render(mode === 'uncontrolled' ? <CustomerTagTabs {...reports} defaultTabs={TABS} /> : <Controlled />);
  const user = userEvent.setup();
  const close = (name: string) =>
    user.click(screen.getByRole('button', { name: `关闭${name}`, hidden: true }));
  await user.type(screen.getByLabelText('text A'), 'kept');
  await user.click(screen.getByRole('tab', { name: 'C' }));
  await user.click(screen.getByRole('tab', { name: 'A' }));
  expect(screen.getByLabelText<HTMLInputElement>('text A').value).toBe('kept');
  await user.click(screen.getByRole('tab', { name: 'C' }));
  await close('B');
  expect(selectedTab()).toBe('C');
  await close('C');
  expect(selectedTab()).toBe('A');
  await close('A');
  expect(screen.queryByRole('tab')).toBeNull();
  expect(events.join(', ')).toBe(
    'active A, active C, active A, active C, close B, close C, active A, close A, close all',
  );
});
