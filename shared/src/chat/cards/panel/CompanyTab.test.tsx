import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { CompanyTab } from './CompanyTab';
import { analysisTab, companyTab } from './tabs';

testService({ as: 'complete' });
const UNKNOWN = 999_999;
const nothing = () => {};

test.each([
  ['Nordwind', 'Nordwind', companyTab],
  ['找德国灯具客户', '-', (id: number, chatName: string) => analysisTab(id, '102', chatName)],
])('until it is loaded, the company in the tab "%s" is called "%s"', async (label, name, createTab) => {
  const tab = createTab(UNKNOWN, label) as Parameters<typeof CompanyTab>[0]['tab'];
  render(
    <CompanyTab
      {...{ tab, chatId: 101, sharedChatCompanies: null }}
      onOpenComposer={nothing}
      onOpenReport={nothing}
    />,
    { wrapper: ClientStores },
  );
  expect((await screen.findByRole('heading', { level: 2 })).textContent).toBe(name);
});
