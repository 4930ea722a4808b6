/*
 * Provides fixed conversations for the gallery, so the sidebar's states can be seen without a
 * running assistant. Small builders make rows with defaults, runtimeOf places them in a real
 * zustand store, and `show` renders the actual EditChatSidebar on top of it. Only the draft can
 * change: typing, removing a quote or picking an example updates the store and the view, while the
 * other actions do nothing.
 */
import { createStore } from 'zustand';
import type { GalleryEntry } from '@/design/gallery-entry';
import { createJournal, type EditJournal, type EditQuestion } from '../journal/journal';
import { emptyDraft, type EditDraft } from '../request/draft';
import { buildPrompt } from '../request/prompt';
import type { EditQuote } from '../quotes/quote';
import type { EditRoleTarget } from '../roles';
import type { CommitRow, EditRow, QuestionRow, ToolRow } from '../rows/row';
import type { EditRuntime } from '../runtime/create-edit-runtime';
import type { EditState, RoleState } from '../runtime/role-store';
import { EditChatSidebar } from './EditChatSidebar';

const AT = '2026-05-12T09:05:00';
/**
 * Also the base for a second chip in the running state. That copy changes startOffset from 0 to
 * 30, which gives it a different list key in ComposeBar, where the key is made of path, start and
 * end.
 */
const quote: EditQuote = {
  exact: '工厂年产能 20 万件，旺季可以加开两条线。',
  prefix: '',
  suffix: '',
  headingText: '产品与产能',
  sectionOrder: 2,
  startOffset: 0,
  endOffset: 20,
  role: 'wiki',
  pagePath: '/wiki/产品/产品与产能.md',
};

const TARGET: EditRoleTarget = { role: 'wiki', pagePath: quote.pagePath, pageLabel: quote.pagePath };

/**
 * Passes through buildPrompt, so the row carries the text in the form a sent request has, quotes
 * included, and not just the typed words. The key comes from the text, as in most builders here;
 * rows of one kind within a state therefore need different texts.
 */
const request = (text: string, quotes: EditQuote[] = []): EditRow => ({
  kind: 'user',
  key: `user-${text}`,
  turn: 1,
  seq: 1,
  text: buildPrompt({ text, quotes }).text,
  time: AT,
});
const answer = (text: string, streaming = false): EditRow => ({
  kind: 'assistant',
  key: `assistant-${text}`,
  turn: 1,
  step: 1,
  text,
  time: AT,
  streaming,
});
/**
 * `more` is spread last and overrides any default, so a case names only what differs from a
 * finished, successful step.
 */
const tool = (title: string, more: Partial<ToolRow> = {}): ToolRow => ({
  kind: 'tool',
  key: `tool-${title}`,
  turn: 1,
  time: AT,
  title,
  isEdit: false,
  status: 'done',
  reason: null,
  thinking: false,
  ...more,
});
/**
 * The optional parts start as null, so a plain result such as 'noop' shows its text alone, and a
 * case adds detail, advice, action or changes as needed.
 */
const commit = (status: string, text: string, more: Partial<CommitRow> = {}): CommitRow => ({
  kind: 'commit',
  key: `commit-${text}`,
  turn: 1,
  status,
  text,
  detail: null,
  advice: null,
  action: null,
  changes: null,
  revisionId: null,
  pageCount: 0,
  ...more,
});
const notice = (text: string): EditRow => ({
  kind: 'notice',
  key: `notice-${text}`,
  turn: 1,
  text,
});
const MARKETS: EditQuestion = {
  id: 'q1',
  question: '这一段主要写给谁看？',
  multiSelect: false,
  options: [
    { label: '德国批发商', description: '强调认证与交期' },
    { label: '美国零售商', description: null },
  ],
};
/**
 * Holds one single-choice and one multiple-choice question by default. The callId repeats the key;
 * that is the value Conversation looks up in `answering`, which is empty here, so no question
 * appears as being answered.
 */
const question = (key: string, more: Partial<QuestionRow> = {}): QuestionRow => ({
  kind: 'question',
  key,
  turn: 1,
  seq: 1,
  callId: key,
  questions: [MARKETS, { ...MARKETS, id: 'q2', question: '要保留哪些数字？', multiSelect: true }],
  answers: null,
  state: 'open',
  ...more,
});
/**
 * Varies what a file entry carries: a modified file with a diff, an added one with a count but no
 * diff, and a deleted one with neither. The diff mixes a replaced line, an unchanged line and a
 * lone removal, and the long name tests how the list copes with little room.
 */
const CHANGES = {
  files: [
    {
      path: '/wiki/产品/产品与产能.md',
      displayName: '产品与产能',
      kind: 'modified',
      diff: '@@ -3 +3 @@\n-工厂年产能 20 万件，旺季可以加开两条线。\n+年产能 **20 万件**。\n 同\n-多余的一句\n',
    },
    {
      path: '/wiki/案例.md',
      kind: 'added',
      added: 40,
      displayName: '一份名字特别特别长的客户案例与交付过程的完整记录',
    },
    { path: '/deliverables/company-profile.md', kind: 'deleted', displayName: '公司画像' },
  ],
};

interface Options {
  state?: Partial<RoleState>;
  journal?: Partial<EditJournal>;
  draft?: Partial<EditDraft>;
  readOnly?: boolean;
  writesDisabled?: boolean;
}
/**
 * Async because the panel's actions are expected to return promises.
 */
const noop = async () => undefined;
function runtimeOf({ state, journal, draft }: Options): EditRuntime {
  // `state` is spread last, so a journal or draft given inside it would replace the merged one
  // entirely. Partial values belong in the separate `journal` and `draft` options, which are laid
  // over a fresh journal and an empty draft.
  const role: RoleState = {
    phase: 'ready',
    journal: { ...createJournal({ role: 'wiki' }), ...journal },
    pendingRequest: null,
    rows: [],
    draft: { ...emptyDraft(), ...draft },
    sending: null,
    answering: [],
    loadingOlder: false,
    error: '',
    connection: 'ready',
    ...state,
  };
  const panel = createStore<EditState>(() => ({
    target: TARGET,
    disabled: false,
    roles: { wiki: role },
    focus: 0,
  }));
  return {
    panel,
    setView: () => undefined,
    // Builds new `roles` and role objects instead of changing the old ones; otherwise useStore
    // would see the same reference and the text field would not show the typed text. The non-null
    // assertion holds because the store is created with a wiki role.
    updateDraft: (changed) =>
      panel.setState(({ roles }) => ({ roles: { wiki: { ...roles.wiki!, draft: changed } } })),
    send: noop,
    stop: noop,
    newChat: noop,
    resync: noop,
    reconnect: noop,
    answer: noop,
    loadOlder: noop,
    commitAction: noop,
    // Leaves `focus` at 0, so picking an example fills the field without asking for focus again.
    focusTextField: () => undefined,
    leavePage: () => undefined,
  };
}
function show(options: Options) {
  const runtime = runtimeOf(options);
  return (
    <div style={{ display: 'flex', height: 640 }}>
      <EditChatSidebar
        target={TARGET}
        runtime={runtime}
        readOnly={options.readOnly ?? false}
        writesDisabled={options.writesDisabled ?? false}
        ownerName="陈晓"
        onClose={() => undefined}
        onUnhighlight={() => undefined}
      />
    </div>
  );
}

/**
 * Each `show` call runs once, when the module loads, so every state has its own store and an
 * edited draft does not leak into another state. Some cases rest on a combination: the failed load
 * has an error and no rows, so the failure view replaces the alert, while the thinking case has a
 * running turn plus typed text, which disables the button instead of offering to stop.
 */
export default {
  title: '和澜策一起改',
  wide: 'half',
  states: {
    开始: show({}),
    正在连接: show({ state: { phase: 'loading' } }),
    需要重新同步: show({ state: { phase: 'resync', error: '上一段对话没有关好' } }),
    加载失败: show({ state: { phase: 'failed', error: '请求没有完成，请稍后重试' } }),
    正在做: show({
      state: {
        rows: [
          request('把这段改短', [quote]),
          tool('读取页面'),
          tool('写入页面', { status: 'running' }),
          answer('我先看看这一页的**其他段落**。', true),
        ],
        connection: 'reconnecting',
      },
      journal: { running: true, hasMore: true },
      draft: { quotes: [quote, { ...quote, startOffset: 30, exact: '交期' }] },
    }),
    正在思考: show({
      state: { rows: [request('改短'), { kind: 'thinking', key: 'thinking', turn: 1 }] },
      journal: { running: true },
      draft: { text: '下一句' },
    }),
    提问: show({ state: { rows: [request('重写'), question('open')] } }),
    提问的结局: show({
      state: {
        rows: [
          question('done', {
            state: 'answered',
            answers: [{ id: 'q1', selected: ['德国批发商'], custom: '也给代理看' }],
          }),
          question('late', { state: 'timeout' }),
          question('stopped', { state: 'stopped' }),
        ],
      },
    }),
    已保存: show({
      state: {
        rows: [
          request('改短'),
          tool('读取页面'),
          answer('改好了，只留下产能。'),
          commit('committed', '已保存到知识库', { changes: CHANGES, pageCount: 5 }),
        ],
      },
    }),
    没有保存: show({
      state: {
        rows: [
          tool('写入页面', { status: 'failed', reason: '页面正在被别人修改' }),
          commit('failed', '保存没有通过检查', {
            detail: '第 3 节的链接指向不存在的页面',
            advice: '保存问题在 /wiki/产品.md，请到那一页继续修改',
            action: 'fix',
            changes: CHANGES,
          }),
          commit('skipped', '知识库正在整理，这一轮先不保存；整理结束后可以再试', {
            action: 'save',
          }),
          commit('noop', '这一轮没有改动'),
          notice('已停止'),
          { kind: 'divider', key: 'divider', turn: 1 },
        ],
      },
    }),
    只读: show({ readOnly: true, state: { rows: [request('重写'), question('open')] } }),
    没有空间: show({ writesDisabled: true }),
  },
} satisfies GalleryEntry;
