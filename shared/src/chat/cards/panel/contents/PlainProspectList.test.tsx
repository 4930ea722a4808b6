import { act, fireEvent, render, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { expect, test } from 'vitest';
import { createStore } from 'zustand';
import { AuthProvider } from '@/core/auth';
import { CustomerProvider } from '@/prospects/store/store';
import { askAs } from '../../../../../../service/ask';
import { messagesOf } from '../../../../../../service/chat/message-store';
import { companies } from '../../../../../../service/prospects/seed';
import { testService } from '../../../../../../service/testing';
import { chatContext, type ChatContextValue } from '@/conversation/chat-context';
import type { SSEStreamState } from '@/conversation/stream-state';
import { SharingProvider, useSharingContext } from '@/team/sharing/store';
import { ClientStores } from '@/testing/client-stores';
import { PlainProspectList } from './PlainProspectList';

const service = testService({ as: 'complete' });
const nothing = () => {};
const places = {
  onOpenCompany: nothing,
  onOpenComposer: nothing,
  onOpenAnalysis: nothing,
  onOpenReport: nothing,
};

test('a list opened while its answer runs is whole once the answer is', async () => {
  const found = service.world.get(companies);
  const cardId = found[0]!.chat_card_ids[0]!;
  const mine = found.filter(({ chat_card_ids }) => chat_card_ids.includes(cardId));
  const late = found.splice(found.indexOf(mine.at(-1)!), 1);
  const stream = createStore(() => ({ isGenerating: true }) as SSEStreamState);
  const chat = createStore(
    () =>
      ({
        subscribeSSEState: (_, listener) => stream.subscribe(listener),
        getSSEStreamState: stream.getState,
      }) as Partial<ChatContextValue> as ChatContextValue,
  );
  render(
    <AuthProvider>
      <chatContext.Provider store={chat}>
        <CustomerProvider>
          <SharingProvider>
            <PlainProspectList {...{ cardId, chatId: 1, shared: null }} {...places} />
          </SharingProvider>
        </CustomerProvider>
      </chatContext.Provider>
    </AuthProvider>,
  );
  expect(await screen.findByText(String(mine.length - 1))).toBeTruthy();
  found.push(...late);
  act(() => stream.setState({ isGenerating: false }));
  expect(await screen.findByText(String(mine.length))).toBeTruthy();
});

function SharedList({ hash, cardId }: { hash: string; cardId: number }) {
  const { refreshByHash, sharingCompanies } = useSharingContext();
  useEffect(() => void refreshByHash(hash), [refreshByHash, hash]);
  return <PlainProspectList {...places} {...{ cardId, chatId: 1, shared: sharingCompanies }} />;
}

test('shared companies that could not be read are no empty list', async () => {
  const chat_id = 101;
  const message_ids = messagesOf(service.world, chat_id).map((message) => message.id);
  const answer = await askAs(service, 'complete')('POST', '/sharing/messages', {
    name: '客户',
    chat_id,
    message_ids,
  });
  const { group } = await answer.json();
  service.faults.add({ path: '/sharing/prospect-companies', times: 1 });
  render(<SharedList hash={group.meta.hash} cardId={1} />, { wrapper: ClientStores });
  fireEvent.click(await screen.findByText('重试'));
  expect(await screen.findByText(/家公司/)).toBeTruthy();
});
