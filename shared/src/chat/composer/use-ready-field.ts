import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';
import { ChatContext } from '@/conversation/chat-context';

const TAKES_KEYS = 'input,textarea,select,[contenteditable=true],[role=dialog],[role=listbox],[role=menu]';
/** What is open has the keys, also where a button beside it keeps the focus. */
const HAS_KEYS = '[aria-modal=true],[role=listbox],[role=menu]';

/** Nothing has the focus, or what led to this chat: an entry of the navigation, the page that it opened. */
const isFree = (active: Element | null): boolean =>
  !active || active === document.body || active.matches('main, nav *');

/** Writing needs no press first: the field takes the focus where nothing else has it, and letters typed anywhere. */
export function useReadyField(
  field: RefObject<HTMLTextAreaElement | null>,
  occasion: string,
  wanted: boolean,
) {
  const chat = ChatContext.useStoreApi();
  const lastOccasion = useRef(occasion);
  // What had the focus may have gone with its question: the field comes before whatever else stands beside it.
  useLayoutEffect(() => {
    const isLost = lastOccasion.current !== occasion && document.activeElement === document.body;
    lastOccasion.current = occasion;
    if (wanted && isLost) field.current?.focus({ preventScroll: true });
  }, [field, occasion, wanted]);
  useEffect(() => {
    if (!wanted) return;
    // With the next picture: a focus lays the page out, which it is about to do anyway.
    const frame = requestAnimationFrame(() => {
      if (isFree(document.activeElement)) field.current?.focus({ preventScroll: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [field, occasion, wanted]);
  useEffect(() => {
    if (!wanted) return;
    const type = (event: KeyboardEvent) => {
      const { target, key, ctrlKey, metaKey, altKey, defaultPrevented } = event;
      if (defaultPrevented || ctrlKey || metaKey || altKey || key === ' ') return;
      // 229 is the first key of a word that an input method will write.
      if (key.length !== 1 && event.keyCode !== 229) return;
      if (target instanceof Element && target.closest(TAKES_KEYS)) return;
      if (!document.querySelector(HAS_KEYS)) field.current?.focus({ preventScroll: true });
    };
    document.addEventListener('keydown', type);
    return () => document.removeEventListener('keydown', type);
  }, [field, wanted]);
  // Other places of the chat ask for the focus through the store.
  useEffect(
    () =>
      chat.subscribe(({ inputFocused }, before) => {
        if (inputFocused && !before.inputFocused) field.current?.focus({ preventScroll: true });
      }),
    [chat, field],
  );
}
