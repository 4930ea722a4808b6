import type { RefObject } from 'react';
import { replaceText } from '@/design/controls/input/write-text';
import { useCrossPlatformEvent } from '@/platform/events';
import { navigationContext } from '@/navigation/navigation-context';
import { getLastPrompt, setLastPrompt } from '@/conversation/last-prompt';
import type { ComposerStore } from './composer-store';
import { EMPTY_QUICK_ACTIONS, QUICK_ACTIONS, replacePrompt } from './quick-actions';

/** Returns a function that puts the prompt of a quick action into the box. Other screens' prompts are also put there. */
export function useFillPrompt(
  composer: ComposerStore,
  field: RefObject<HTMLTextAreaElement | null>,
  isLocked: boolean,
): (actionLabel: string) => void {
  const navigation = navigationContext.useStoreApi();
  /** `prompt` is the part of the text that the next prompt may replace. */
  const fill = (text: string, prompt: string) => {
    if (isLocked) return;
    setLastPrompt(navigation.getState().selectedConversation, { text: prompt, isQuestion: false });
    const box = field.current;
    box?.focus({ preventScroll: true });
    if (box) replaceText(box, text);
    else composer.setText(text);
  };
  useCrossPlatformEvent('setPrebuildPrompt', (payload) => {
    if (typeof payload?.prompt === 'string') fill(payload.prompt, payload.prompt);
  });

  return (actionLabel) => {
    const { getPreBuildPrompt, selectedConversation } = navigation.getState();
    const replaceablePrompts = [...EMPTY_QUICK_ACTIONS.map(({ label }) => label), ...QUICK_ACTIONS].map(
      getPreBuildPrompt,
    );
    const last = getLastPrompt(selectedConversation);
    // A question that the user is editing stays.
    if (!last.isQuestion) replaceablePrompts.push(last.text);
    const prompt = getPreBuildPrompt(actionLabel);
    fill(replacePrompt(composer.text(), prompt, replaceablePrompts), prompt);
  };
}
