import { act, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { createStore } from 'zustand';
import { AuthProvider } from '@/core/auth';
import { CustomerProvider } from '@/prospects/store';
import { companies } from '../../../../../../service/prospects/seed';
import { testService } from '../../../../../../service/testing';
import { chatContext, type ChatContextValue } from '@/conversation/chat-context';
import type { SSEStreamState } from '@/conversation/stream-state';
import { PlainProspectList } from './PlainProspectList';

const service = testService({ as: 'complete' });
const nothing = () => {};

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
          <PlainProspectList
            {...{ cardId, chatId: 1, shared: null }}
            onOpenCompany={nothing}
            onOpenComposer={nothing}
            onOpenAnalysis={nothing}
            onOpenReport={nothing}
          />
        </CustomerProvider>
      </chatContext.Provider>
    </AuthProvider>,
  );
  expect(await screen.findByText(String(mine.length - 1))).toBeTruthy();
  found.push(...late);
  act(() => stream.setState({ isGenerating: false }));
  expect(await screen.findByText(String(mine.length))).toBeTruthy();
});
