/*
 * Draws the editing sidebar for one role: header, connection line, conversation, error and compose
 * bar. The runtime's zustand store holds the shared state; the components read from it and change
 * it only by calling runtime methods, whose updates come back through useStore. Each message has
 * one place: a text shown as the connection line, the conversation header or the error is held
 * back from the others. Read-only mode drops the compose bar and the buttons for a new chat and
 * for syncing again.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { useStore } from 'zustand';
import { Button, IconButton } from '@/design/controls/button';
import { LoadFailure } from '@/design/controls/loading';
import { PanelEdge } from '@/design/controls/resize-handle';
import { useScreenFlag } from '@/design/theme';
import { KbBadge, KbButton } from '../../kit';
import { OFFLINE } from '../error-texts';
import { isFrameDebugEnabled } from '../frame-log';
import { isSaving } from '../journal/journal';
import { withoutQuote, withoutRequest, withRequest, withText } from '../request/draft';
import type { EditQuote } from '../quotes/quote';
import { EDIT_ROLE_META, headerLineOf, type EditRoleTarget } from '../roles';
import type { EditRuntime } from '../runtime/create-edit-runtime';
import type { RoleState } from '../runtime/role-store';
import { ComposeBar } from './ComposeBar';
import { Conversation } from './Conversation';
import { FrameDebugPanel } from './FrameDebugPanel';
import styles from './panel.module.css';
import { editPanelLimits, fitEditPanel, readStoredWidth, writeStoredWidth } from './width';

/** Whose conversation about which page is shown, and what the user may do. */
export interface EditedConversation {
  target: EditRoleTarget;
  onClose: () => void;
  /** The storage space is used up, so new requests cannot be sent. */
  writesDisabled: boolean;
  /** Shows another user's conversation, which can only be read. No screen does so yet. */
  readOnly: boolean;
  /** That user. */
  ownerUserId?: string | null;
  ownerName?: string | null;
}
interface EditChatSidebarProps extends EditedConversation {
  runtime: EditRuntime;
  /** Removes the highlight of a quote on the page. */
  onUnhighlight: (quote: EditQuote) => void;
}

/**
 * The Record type makes the compiler demand an entry for every connection value; null shows no
 * line.
 */
const CONNECTION_TEXTS: Record<RoleState['connection'], string | null> = {
  idle: null,
  connecting: '正在连接对话…',
  ready: null,
  reconnecting: '连接断了，正在重连…',
  reloading: '正在重新同步…',
  offline: OFFLINE,
};
/** The text above the conversation; null if the conversation or the error already says the same. */
function connectionTextOf({ connection, phase, error }: RoleState): string | null {
  const text = CONNECTION_TEXTS[connection];
  // Two cases are silenced. With 'offline' and an error equal to OFFLINE, the error paragraph
  // already carries the text. With phase 'loading' and 'connecting', ConversationHeader shows the
  // same sentence.
  return text === error || (phase === 'loading' && connection === 'connecting') ? null : text;
}

/** The column beside the page in which the assistant edits it. */
export function EditChatSidebar(props: EditChatSidebarProps) {
  const { target, runtime, readOnly, onClose } = props;
  const state = useStore(runtime.panel, ({ roles }) => roles[target.role]);
  const windowWidth = useScreenFlag((screen) => screen.width);
  // Holds the width the user chose, not the one in use. Narrowing the window changes only the
  // fitted `width` below, so the choice is still there when the window widens again.
  const [storedWidth, setStoredWidth] = useState(readStoredWidth);
  const width = fitEditPanel(storedWidth, windowWidth);
  // The store may have no entry for this role yet. The check has to follow the hooks, which must
  // run in the same order on every render.
  if (!state) return null;

  // An empty name falls back to the id, because || also skips ''.
  const owner = props.ownerName || props.ownerUserId;
  const connectionText = connectionTextOf(state);
  return (
    <aside className={styles.panel} style={{ width }} aria-label="和澜策一起改">
      <PanelEdge
        width={width}
        limits={() => editPanelLimits(window.innerWidth)}
        onSettled={(next) => {
          // The state resizes this panel now; the written value matters for the next mount, since
          // readStoredWidth runs only as the initial value.
          setStoredWidth(next);
          writeStoredWidth(next);
        }}
      />
      <header>
        <h2 className="sw-one-line">{headerLineOf(target)}</h2>
        {readOnly ? (
          <KbBadge label="只读" />
        ) : (
          <Button tone="quiet" size="small" onClick={() => void runtime.newChat()}>
            新对话
          </Button>
        )}
        <IconButton Icon={X} label="关闭侧栏" onClick={onClose} />
        {readOnly && owner ? <p>正在查看：{owner}</p> : null}
        <p>{EDIT_ROLE_META[target.role].scope}</p>
      </header>
      {connectionText ? (
        <p className={styles.connection} role="status">
          {connectionText}
        </p>
      ) : null}
      <Chat key={target.role} {...props} state={state} />
    </aside>
  );
}

/** The error takes the place of a conversation that could not be loaded. */
const isLoadFailureShown = ({ phase, rows, error }: RoleState): boolean =>
  phase === 'failed' && !rows.length && error !== '';

interface ChatProps extends EditChatSidebarProps {
  state: RoleState;
}
/**
 * Keyed by role in the parent, so switching roles mounts it anew, and scroll position and text
 * field state do not carry over. A request counts as busy while `sending` is set as well as while
 * the journal runs, which keeps the send button from submitting twice in between.
 */
function Chat(props: ChatProps) {
  const { runtime, state, readOnly, writesDisabled, onUnhighlight } = props;
  const { journal, draft, error } = state;
  const focus = useStore(runtime.panel, (panel) => panel.focus);
  return (
    <>
      <Conversation
        state={state}
        readOnly={readOnly}
        onAnswer={runtime.answer}
        onCommitAction={runtime.commitAction}
        onLoadOlder={runtime.loadOlder}
        header={<ConversationHeader {...props} />}
      />
      {error && !isLoadFailureShown(state) ? (
        <p className={styles.error} role="alert">
          {error}
        </p>
      ) : null}
      {isFrameDebugEnabled() ? <FrameDebugPanel rows={state.rows} /> : null}
      {readOnly ? null : (
        <ComposeBar
          draft={draft}
          isBusy={journal.running || state.sending !== null}
          saving={isSaving(journal)}
          writesDisabled={writesDisabled}
          focus={focus}
          onChangeText={(text) => runtime.updateDraft(withText(draft, text))}
          onQuoteRemove={(quote) => {
            // The chip lives in the draft and the highlight on the page, so removing a quote takes
            // both calls.
            runtime.updateDraft(withoutQuote(draft, quote));
            onUnhighlight(quote);
          }}
          onSubmit={() => void runtime.send()}
          onStop={() => void runtime.stop()}
        />
      )}
    </>
  );
}

/** Above the messages: why there are none, or examples before the first one. */
function ConversationHeader({ target, runtime, state, readOnly }: ChatProps) {
  // The order of the checks matters: loading, failure and resync come before the row count, so an
  // empty list is explained by its cause and not by the welcome text. A resync notice can
  // therefore stand above existing rows.
  if (state.phase === 'loading') return <p className={styles.state}>正在连接对话…</p>;
  if (isLoadFailureShown(state)) return <LoadFailure fills text={state.error} onRetry={runtime.reconnect} />;
  if (state.phase === 'resync')
    return (
      <div className={styles.state}>
        <p>{readOnly ? '该用户的对话状态暂时无法查看。' : '对话状态需要重新同步'}</p>
        {readOnly ? null : <KbButton small label="重新同步" onPress={runtime.resync} />}
      </div>
    );
  if (state.rows.length) return null;
  if (readOnly) return <p className={styles.state}>该用户还没有对话记录，暂无可查看的历史。</p>;
  const { examples } = EDIT_ROLE_META[target.role];
  // Takes every example out of the draft, then adds the chosen one. With example A in the field,
  // clicking B leaves B alone; clicking A twice does not double it. Nothing is sent: the user can
  // still edit the text.
  const insert = (example: string) => {
    // Replaces another example, but not what the user has typed.
    const typed = examples.reduce((draft, text) => withoutRequest(draft, { text, quotes: [] }), state.draft);
    runtime.updateDraft(withRequest(typed, { text: example, quotes: [] }));
    runtime.focusTextField();
  };
  return (
    <div className={styles.welcome}>
      <p>告诉澜策你想改哪里、改成什么样。可以直接说“把第二章改成三句话”。</p>
      {examples.map((example) => (
        <button key={example} type="button" onClick={() => insert(example)}>
          {example}
        </button>
      ))}
    </div>
  );
}
