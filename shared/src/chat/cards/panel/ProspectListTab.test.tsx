import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useEffect, useState } from 'react';
import { expect, test } from 'vitest';
import { createStore } from 'zustand';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import type { SSEStreamState } from '@/conversation/stream-state';
import { useSharingContext } from '@/team/sharing/store';
import { ClientStores } from '@/testing/client-stores';
import { requestAs } from '../../../../../service/ask';
import { messagesOf } from '../../../../../service/chat/message-store';
import { companies } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { ProspectListTab } from './ProspectListTab';

const service = testService({ as: 'complete' });
const nothing = () => {};
const places = { onOpen: nothing, onOpenComposer: nothing };
const CHAT = 101;

test('reloads a list when the answer that was running has ended', async () => {
  const found = service.world.get(companies);
  const cardId = found[0]!.chat_card_ids[0]!;
  const mine = found.filter(({ chat_card_ids }) => chat_card_ids.includes(cardId));
  const late = found.splice(found.indexOf(mine.at(-1)!), 1);
  const stream = createStore(() => ({ isGenerating: true }) as SSEStreamState);
  function Running() {
    const real = ChatContext.useStoreApi();
    const [chat] = useState(() =>
      createStore<ChatContextValue>(() => ({
        ...real.getState(),
        subscribeSSEState: (_, listener) => stream.subscribe(listener),
        getSSEStreamState: stream.getState,
      })),
    );
    return (
      <ChatContext.Provider store={chat}>
        <ProspectListTab {...places} {...{ cardId, chatId: CHAT, sharedChatCompanies: null }} />
      </ChatContext.Provider>
    );
  }
  render(<Running />, { wrapper: ClientStores });
  const name = late[0]!.display_name;
  await waitFor(() => expect(screen.getAllByRole('article').length).toBeGreaterThan(1));
  expect(screen.queryByText(name)).toBeNull();
  found.push(...late);
  act(() => stream.setState({ isGenerating: false }));
  expect((await screen.findAllByText(name)).length).toBeGreaterThan(0);
});

test('asks questions about a company in the chat that found it', async () => {
  const asked: unknown[] = [];
  const cardId = service.world.get(companies)[0]!.chat_card_ids[0]!;
  render(
    <ProspectListTab
      {...{ cardId, chatId: CHAT, sharedChatCompanies: null, onOpen: nothing }}
      onOpenComposer={(request) => void asked.push(request)}
    />,
    { wrapper: ClientStores },
  );
  fireEvent.click((await screen.findAllByText('追问'))[0]!);
  expect(asked).toMatchObject([{ targetConversationId: CHAT, forceNewChat: false }]);
});

function SharedList({ hash }: { hash: string }) {
  const { refreshByHash, sharingCompanies } = useSharingContext();
  useEffect(() => void refreshByHash(hash), [refreshByHash, hash]);
  return <ProspectListTab {...places} {...{ cardId: 1, chatId: 1, sharedChatCompanies: sharingCompanies }} />;
}

test('shows an error instead of an empty list when shared companies could not be loaded', async () => {
  const message_ids = messagesOf(service.world, CHAT).map((message) => message.id);
  const response = await requestAs(service, 'complete')('POST', '/sharing/messages', {
    name: '客户',
    chat_id: CHAT,
    message_ids,
  });
  const { group } = await response.json();
  service.faults.add({ path: '/sharing/prospect-companies', times: 1 });
  render(<SharedList hash={group.meta.hash} />, { wrapper: ClientStores });
  fireEvent.click(await screen.findByText('重试'));
  expect((await screen.findAllByRole('article')).length).toBeGreaterThan(1);
});
