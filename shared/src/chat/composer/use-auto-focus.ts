import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { offerFocus } from '@/design/overlay';

const KEY_TARGETS = 'input,textarea,select,[contenteditable=true],[role=dialog],[role=listbox],[role=menu]';
/** Open overlays receive typed keys, even if the focus is on a button beside them. */
const OPEN_OVERLAYS = '[aria-modal=true],[role=listbox],[role=menu]';

/** Nothing is focused, or only the navigation entry or page that led to this chat. */
const canTakeFocus = (active: Element | null): boolean =>
  !active || active === document.body || active.matches('main, nav *');

/**
 * Lets the user type without clicking first: focuses the field if nothing else has the focus, and when typing
 * starts anywhere on the page.
 * @param trigger focuses the field again when this text changes: for another chat or question
 */
export function useAutoFocus(
  field: RefObject<HTMLTextAreaElement | null>,
  trigger: string,
  isEnabled: boolean,
) {
  const chat = ChatContext.useStoreApi();
  const lastTrigger = useRef(trigger);
  // When an answered question is removed, its focus is lost; this restores it before other elements take it.
  useLayoutEffect(() => {
    const isLost = lastTrigger.current !== trigger && document.activeElement === document.body;
    lastTrigger.current = trigger;
    if (isEnabled && isLost) field.current?.focus({ preventScroll: true });
  }, [field, trigger, isEnabled]);
  useEffect(() => {
    if (!isEnabled) return;
    // In the next frame, because focusing forces a layout that is about to happen anyway.
    const frame = requestAnimationFrame(() => {
      if (canTakeFocus(document.activeElement)) offerFocus(field.current);
    });
    return () => cancelAnimationFrame(frame);
  }, [field, trigger, isEnabled]);
  useEffect(() => {
    if (!isEnabled) return;
    const focusOnTyping = (event: KeyboardEvent) => {
      const { target, key, ctrlKey, metaKey, altKey, defaultPrevented } = event;
      if (defaultPrevented || ctrlKey || metaKey || altKey || key === ' ') return;
      // 229 is the first key of a word composed by an input method.
      if (key.length !== 1 && event.keyCode !== 229) return;
      if (target instanceof Element && target.closest(KEY_TARGETS)) return;
      if (!document.querySelector(OPEN_OVERLAYS)) field.current?.focus({ preventScroll: true });
    };
    document.addEventListener('keydown', focusOnTyping);
    return () => document.removeEventListener('keydown', focusOnTyping);
  }, [field, isEnabled]);
  // Other components request the focus through the store.
  useEffect(
    () =>
      chat.subscribe(({ inputFocused }, before) => {
        if (inputFocused && !before.inputFocused) field.current?.focus({ preventScroll: true });
      }),
    [chat, field],
  );
}
