import { expect, test } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { getLastPrompt, setLastPrompt } from '@/conversation/last-prompt';
import type { ChatMessage, ComposerQuote } from '@/conversation/types';
import { createAttachmentStore } from '../../../attachments/attachment-store';
import { toMessageFile } from '../../../attachments/attachment';
import { restoreUploads, removePreviousQuestion } from './re-edit-question';

const upload = (name: string) => ({
  key: `chat-image/u/105/${name}`,
  mime_type: 'image/png',
  origin_file_name: name,
  size_bytes: 4,
});
const report = {
  source: 'report',
  key: 'files/a.md',
  file_id: 7,
  origin_file_name: '报告.md',
  mime_type: '',
} as const;
const price = {
  source: 'attachment',
  key: 'files/b.xlsx',
  file_id: 8,
  origin_file_name: '价目.xlsx',
  mime_type: '',
} as const;
const company = (id: number): ComposerQuote => ({ type: 'company_basic', id, display_name: `公司 ${id}` });

test("restores a question's uploads; the next question replaces them, unless the user has changed the text", () => {
  const attachments = createAttachmentStore(() => ({ userId: 'u', chatId: 105 }));
  attachments.getState().openChat('105');
  const chat = createStore(() => ({
    composerQuotes: [company(1)],
    setComposerQuotes: (change: (quotes: ComposerQuote[]) => ComposerQuote[]) =>
      chat.setState(({ composerQuotes }) => ({ composerQuotes: change(composerQuotes) })),
  }));
  const navigation = createStore(() => ({ chatInput: '', selectedConversation: { id: 105 } }));
  const box = { chat, navigation, attachments } as unknown as Parameters<typeof restoreUploads>[0];
  const edit = (message: string, quotes: ComposerQuote[], ...names: string[]) => {
    removePreviousQuestion(box);
    setReferencedFiles([report, ...getReferencedFiles().filter((file) => file.key !== report.key)]);
    chat.getState().setComposerQuotes((others) => [...others, ...quotes]);
    restoreUploads(box, { files: [...names.map(upload), report] as ChatMessage['files'], quotes }, '105');
    setLastPrompt(navigation.getState().selectedConversation, { text: message, isQuestion: true });
    navigation.setState({ chatInput: message });
  };
  const waiting = () => [
    ...chat.getState().composerQuotes.map(({ id }) => id),
    ...attachments.getState().attachments.map((entry) => toMessageFile(entry).origin_file_name),
    ...getReferencedFiles().map((file) => file.origin_file_name),
  ];

  setReferencedFiles([price]);
  edit('看图纸', [company(2)], '图纸.png');
  edit('看图纸', [company(2)], '图纸.png');
  expect(waiting()).toEqual([1, 2, '图纸.png', '报告.md', '价目.xlsx']);
  edit('看样品', [], '样品.png');
  expect(waiting()).toEqual([1, '样品.png', '报告.md', '价目.xlsx']);
  navigation.setState({ chatInput: '看看这个样品' });
  edit('交期', []);
  expect(waiting()).toEqual([1, '样品.png', '报告.md', '价目.xlsx']);
  // Editing a question in another chat changes nothing here.
  navigation.setState({ chatInput: '交期' });
  setLastPrompt({ id: 106 }, { text: '别的问题', isQuestion: true });
  edit('付款', []);
  expect(waiting()).toEqual([1, '报告.md', '价目.xlsx']);
});

test('after a reload, the next question replaces the one that was being edited, with its companies and files', () => {
  const chat = createStore(() => ({
    // Restored from the device.
    composerQuotes: [company(1), company(2)],
    setComposerQuotes: (change: (quotes: ComposerQuote[]) => ComposerQuote[]) =>
      chat.setState(({ composerQuotes }) => ({ composerQuotes: change(composerQuotes) })),
    getMessagesFromMemory: () => [
      { type: 'USER', message: '看图纸' },
      { type: 'USER', message: '看图纸\n和样品', files: [upload('图纸.png'), report], quotes: [company(2)] },
      { type: 'USER', message: '看图纸\n和样品\n交期', failed: true },
    ],
  }));
  const attachments = createAttachmentStore(() => ({ userId: 'u', chatId: 107 }));
  const uploaded = ['图纸.png', '价目.png'].map((name) => ({
    key: upload(name).key,
    uploadStatus: 'success',
  }));
  attachments.setState({ attachments: uploaded as never });
  setReferencedFiles([report, price]);
  const selectedConversation = { id: 107 };
  const navigation = createStore(() => ({ chatInput: '看图纸\n和样品\n交期', selectedConversation }));
  removePreviousQuestion({ chat, navigation, attachments } as unknown as Parameters<
    typeof restoreUploads
  >[0]);
  expect(getLastPrompt(selectedConversation).text).toBe('看图纸\n和样品');
  expect(chat.getState().composerQuotes).toEqual([company(1)]);
  expect(attachments.getState().attachments).toEqual([uploaded[1]]);
  expect(getReferencedFiles()).toEqual([price]);
});
