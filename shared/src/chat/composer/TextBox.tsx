import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  type ClipboardEvent,
  type KeyboardEvent,
  type RefObject,
} from 'react';
import { isComposing } from '@/design/controls/input/composition';
import { useComposedText } from '@/design/controls/input/useComposedText';
import { navigationContext } from '@/navigation/navigation-context';
import { ChatContext } from '@/conversation/chat-context';
import { getTransferredFiles } from '@/platform/files/transferred-files';
import { isSlash } from '../references/slash';
import styles from './text-box.module.css';

const SCROLL_BAR_MS = 1000;
const DOUBLE_PRESS_MS = 500;

interface Props {
  field: RefObject<HTMLTextAreaElement | null>;
  hint: string;
  /** The tour explains the box or types into it; the user cannot. */
  isLocked: boolean;
  /** Returns true if the text was sent; otherwise Enter inserts a line break. */
  onEnter: () => boolean;
  /** Called when "/" is the whole text: it opens the file library. */
  onSlash: () => void;
  onFiles: (files: File[]) => void;
  onFocus: () => void;
  /** Called with true while an input method is composing a word that is not in the text yet. */
  onComposingWord: (isComposingWord: boolean) => void;
}

/** The text field. A separate component, so that typing renders nothing else. */
export function TextBox({
  field,
  hint,
  isLocked,
  onEnter,
  onSlash,
  onFiles,
  onFocus,
  onComposingWord,
}: Props) {
  const chat = ChatContext.useStoreApi();
  const { setChatInput } = navigationContext.useStoreApi().getState();
  const typed = navigationContext.useContext((state) => state.chatInput);
  const text = useComposedText(typed, (next) => {
    setChatInput(next);
    if (isSlash(next)) onSlash();
  });
  const isComposingWord = text.value !== typed && text.value.trim() !== '';
  const notifyComposingWord = useEffectEvent(onComposingWord);
  useEffect(() => notifyComposingWord(isComposingWord), [isComposingWord]);

  // Browsers put the caret before the initial text; a restored draft continues at its end.
  useEffect(() => {
    const length = field.current?.value.length ?? 0;
    field.current?.setSelectionRange(length, length);
  }, [field]);

  // The removed field gets no blur event, and a press on a message also asks for the focus while there is no field. Later
  // requests would then change nothing.
  useLayoutEffect(() => {
    const reset = () => chat.getState().setInputFocused(false);
    reset();
    return reset;
  }, [chat]);

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const showScrollBar = (shown: boolean) => {
    clearTimeout(timer.current);
    field.current?.classList.toggle('chat-input-scrollbar-active', shown);
    if (shown) timer.current = setTimeout(() => showScrollBar(false), SCROLL_BAR_MS);
  };
  const sentAt = useRef(-Infinity);
  function pressKey(event: KeyboardEvent<HTMLTextAreaElement>): void {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return;
    // If Enter is held down or pressed twice, the repeats must neither send nor add lines to the next question.
    const isRepeatedEnter =
      event.repeat || (!event.currentTarget.value && event.timeStamp - sentAt.current < DOUBLE_PRESS_MS);
    if (!isRepeatedEnter) {
      if (!onEnter()) return;
      sentAt.current = event.timeStamp;
    }
    event.preventDefault();
    event.stopPropagation();
  }
  function paste(event: ClipboardEvent): void {
    const files = getTransferredFiles(event.clipboardData);
    if (!files.length) return;
    event.preventDefault();
    onFiles(files);
  }
  return (
    <textarea
      {...text}
      ref={field}
      className={styles.text}
      rows={1}
      autoComplete="off"
      aria-label={hint}
      placeholder={hint}
      readOnly={isLocked}
      tabIndex={isLocked ? -1 : 0}
      data-sw-ring="none"
      onKeyDown={pressKey}
      onPaste={paste}
      onScroll={() => showScrollBar(true)}
      onFocus={() => {
        if (isLocked) {
          field.current?.blur();
          return;
        }
        chat.getState().setInputFocused(true);
        onFocus();
      }}
      onBlur={() => {
        showScrollBar(false);
        chat.getState().setInputFocused(false);
      }}
    />
  );
}
