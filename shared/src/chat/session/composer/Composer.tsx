import { ArrowUp, Square } from 'lucide-react';
import { useRef, type KeyboardEvent } from 'react';
import { useAuthStore } from '@/core/auth';
import { isComposing } from '@/design/controls/input/composition';
import { useCrossPlatformEvent } from '@/platform/events';
import { openLoginGate } from '@/routing/login-gate';
import { navigationContext } from '@/shell/navigation/navigation-context';
import type { ComposerProps } from '../../window/slots';
import { chatContext } from '../chat-context';
import { useStreamState } from '../use-chat-messages';
import styles from './composer.module.css';
import { sendMessage } from './send-message';
import { useComposerExtras } from './use-composer-extras';

const QUICK_ACTIONS = ['客户挖掘', '客户背调', '写开发信'];
const isBusyState = (state: { isGenerating: boolean; isReconnecting: boolean }) =>
  state.isGenerating || state.isReconnecting;

/** A box to write in: text, send and stop. */
export function Composer({ chatId, isAuthed, isSending, quickActions, placeholder }: ComposerProps) {
  const stores = {
    chat: chatContext.useStoreApi(),
    navigation: navigationContext.useStoreApi(),
    auth: useAuthStore(),
  };
  const text = navigationContext.useContext((state) => state.chatInput);
  const isBusy = useStreamState(chatId, isBusyState);
  const box = useRef<HTMLTextAreaElement>(null);
  const { setChatInput, getPreBuildPrompt } = stores.navigation.getState();
  const canSend = text.trim() !== '' && !isBusy && !isSending;

  async function send(what: string): Promise<void> {
    if (!isAuthed) {
      openLoginGate();
      return;
    }
    setChatInput('');
    const isTaken = await sendMessage(stores, what);
    if (!isTaken) setChatInput((current) => current || what);
  }
  function pressKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event) || !canSend) return;
    event.preventDefault();
    void send(text.trim());
  }
  const fill = (prompt: unknown) => {
    if (typeof prompt !== 'string') return;
    setChatInput(prompt);
    box.current?.focus();
  };
  useCrossPlatformEvent('setPrebuildPrompt', (payload) => fill(payload?.prompt));
  useCrossPlatformEvent('sendPrebuildPrompt', (payload) => {
    if (payload?.prompt?.trim()) void send(payload.prompt);
  });
  useComposerExtras(chatId, (prompt) => void send(prompt));

  return (
    <div className={styles.composer} data-quick-actions={quickActions}>
      <div className={styles.box}>
        <textarea
          ref={box}
          className={styles.text}
          rows={1}
          value={text}
          aria-label="输入消息"
          placeholder={placeholder ?? '现在就开始吧，输入公司名试试！'}
          onChange={(event) => setChatInput(event.target.value)}
          onKeyDown={pressKey}
          onFocus={() => stores.chat.getState().setInputFocused(true)}
          onBlur={() => stores.chat.getState().setInputFocused(false)}
        />
        <div className={styles.bar}>
          {isBusy ? (
            <button
              type="button"
              className={styles.stop}
              aria-label="停止"
              onClick={() => void stores.chat.getState().stopChatGeneration(chatId)}
            >
              <Square size={12} fill="currentColor" aria-hidden />
            </button>
          ) : (
            <button
              type="button"
              className={styles.send}
              aria-label="发送"
              disabled={!canSend}
              onClick={() => void send(text.trim())}
            >
              <ArrowUp size={18} aria-hidden />
            </button>
          )}
        </div>
      </div>
      {(quickActions === 'above' || quickActions === 'below') && !isBusy ? (
        <div className={styles.actions}>
          {QUICK_ACTIONS.map((label) => (
            <button key={label} type="button" onClick={() => fill(getPreBuildPrompt(label))}>
              {label}
            </button>
          ))}
        </div>
      ) : null}
    </div>
  );
}
