import { expect, it } from 'vitest';
import { createStore } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import { createNavigationStore } from './create-navigation-store';
import { goToChat, goToNewChat } from './unsent-text';

it('an unsent text waits in its chat, and only once', () => {
  const { store: shell } = createNavigationStore(createStore(() => ({}) as AuthContextValue));
  const { addNewChat, setChatInput, setSelectedConversationId } = shell.getState();
  const open = (id: number) => goToChat(shell, () => setSelectedConversationId(id));
  const text = () => shell.getState().chatInput;

  setChatInput('新对话里的草稿');
  open(101);
  expect(text()).toBe('');
  setChatInput('给 101 的草稿');
  open(102);
  goToNewChat(shell, addNewChat);
  expect(text()).toBe('新对话里的草稿');
  open(101);
  expect(text()).toBe('给 101 的草稿');
  setChatInput(''); // sent
  goToNewChat(shell, addNewChat);
  expect(text()).toBe('新对话里的草稿');
  open(101);
  expect(text()).toBe('');
});
