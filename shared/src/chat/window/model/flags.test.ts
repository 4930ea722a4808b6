import { expect, test } from 'vitest';
import { deriveWindowFlags, type WindowFacts } from './flags';

/** The user's own chat with messages, in a wide desktop window. */
const usual: WindowFacts = {
  mode: 'normal',
  isPhone: false,
  isPlainWebPage: false,
  isAuthed: true,
  hideHeader: false,
  isCasePreview: false,
  isEmbedded: false,
  allowKbBanner: true,
  canReuseCase: false,
  phase: 'ready',
  isDeleted: false,
  chatId: 12,
  chatOwner: 'me',
  agentId: null,
  userId: 'me',
  isOrgMember: false,
  hasOpenSurvey: true,
  isSelectingForFavorite: false,
  isFavoriteView: false,
  isSelectingForShare: false,
  isPreviewOpen: false,
  isPanelOpen: false,
  contentWidth: 1100,
  hasOpenQuestion: false,
  composerHeight: 120,
  noticesHeight: 0,
};
const phone = { isPhone: true };
const newChat = { phase: 'empty', chatId: -1, chatOwner: null } as const;
const shared = { mode: 'sharing', chatOwner: 'she' } as const;

test.each<[string, Partial<WindowFacts>, object]>([
  ['usual', {}, { showHeader: true, showComposer: true, showOutline: true, isPanelDisabled: false }],
  ['new chat', newChat, { isLanding: true, showHeader: false, showComposer: true, isPanelDisabled: true }],
  [
    'still loading: not empty, so the panel keeps its tabs',
    { phase: 'loading' },
    { isLanding: false, showHeader: true, isPanelDisabled: false, showOutline: false },
  ],
  [
    "agent's new chat",
    { ...newChat, agentId: 7 },
    {
      isAgentEmptyChat: true,
      isLanding: false,
      showHeader: true,
      showComposer: true,
      isPanelDisabled: false,
    },
  ],
  ["colleague's chat", { chatOwner: 'she' }, { ownChat: false, showComposer: false }],
  ['owner unknown', { chatOwner: null }, { ownChat: true, showComposer: true }],
  ['user unknown', { userId: null }, { ownChat: true, showComposer: true }],
  [
    'selecting messages to share',
    { isSelectingForShare: true },
    { showSelectionToolbar: true, showComposer: false, showOutline: false, offersMemberGift: false },
  ],
  [
    'favourites without a chat',
    { ...newChat, isFavoriteView: true },
    { showSelectionToolbar: false, showHeader: false },
  ],
  ['favourite without messages', { phase: 'empty', isFavoriteView: true }, { showHeader: true }],
  [
    'the same on a phone',
    { ...newChat, ...phone, isFavoriteView: true },
    { showSelectionToolbar: true, showOutline: false },
  ],
  ['guest', { ...newChat, isAuthed: false }, { showGuestBanner: true, showKbBanner: false }],
  [
    'guest, header hidden',
    { isAuthed: false, hideHeader: true },
    { showGuestBanner: false, showHeader: false },
  ],
  [
    'shared chat',
    { ...shared, isAuthed: false },
    {
      showComposer: false,
      showGuestBanner: false,
      caseBar: 'toChat',
      showOutline: false,
      isPanelDisabled: false,
    },
  ],
  ['shared chat on a phone page', { ...shared, ...phone }, { isPanelDisabled: false }],
  [
    'case preview',
    { ...shared, canReuseCase: true, isCasePreview: true },
    { caseBar: 'reuse', showHeader: true },
  ],
  ['narrow column', { contentWidth: 719 }, { showOutline: false }],
  ['embedded', { isEmbedded: true, contentWidth: 320 }, { showOutline: true, isPanelDisabled: true }],
  ['embedded, narrower', { isEmbedded: true, contentWidth: 319 }, { showOutline: false }],
  ['deleted chat beside another screen', { isEmbedded: true, isDeleted: true }, { showComposer: false }],
  ['preview open', { isPreviewOpen: true }, { isPanelDisabled: true }],
])('%s', (_, facts, expected) => {
  expect(deriveWindowFlags({ ...usual, ...facts })).toMatchObject(expected);
});

test.each<[string, Partial<WindowFacts>, object]>([
  ['under the header', {}, { above: 64, below: 220, left: 0 }],
  ['without header', { hideHeader: true }, { above: 0 }],
  ["colleague's chat on a phone", { ...phone, chatOwner: 'she' }, { above: 86 }],
  ['over a tall question', { hasOpenQuestion: true, composerHeight: 300 }, { below: 320 }],
  ['over files and a long text', { composerHeight: 300 }, { below: 320 }],
  ['over a short question', { hasOpenQuestion: true, composerHeight: 150 }, { below: 220 }],
  ['over a notice that fits', { noticesHeight: 44 }, { below: 220 }],
  ['over several notices', { noticesHeight: 160 }, { below: 312 }],
  ['over a question not measured yet', { hasOpenQuestion: true, composerHeight: 0 }, { below: 360 }],
  ['shared, under the floating bar', shared, { above: 64, below: 64 }],
  ['embedded beside the outline', { isEmbedded: true }, { left: 44 }],
  ['beside the promotions', { contentWidth: 520 }, { right: 56 }],
  ['beside the promotions, with a small margin', { contentWidth: 1120 }, { right: 12 }],
  ['beside the promotions, with enough space', { contentWidth: 1144 }, { right: 0 }],
])('room %s', (_, facts, expected) => {
  expect(deriveWindowFlags({ ...usual, ...facts }).room).toMatchObject(expected);
});
