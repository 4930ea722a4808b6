import { isComposerInterruptHostMessage } from '@/conversation/interrupts';
import type { ChatMessage, ComposerInterrupt } from '@/conversation/types';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import { isStoredByService } from '../selection/is-stored-by-service';

export type ToolbarAction =
  | 're-edit'
  | 'copy'
  | 'favourite'
  | 'like'
  | 'dislike'
  | 'select-text'
  | 'share'
  | 'delete';

export interface ToolbarSituation {
  /** The answer is still streaming. */
  isStreaming: boolean;
  /** Messages are being selected, or a favourite is open. */
  isSelecting: boolean;
  composerInterrupt: ComposerInterrupt | null;
  ownChat: boolean;
  mode: 'normal' | 'sharing';
  /** The client runs on a phone; a computer's narrow window does not count. */
  isNativePhone: boolean;
}

/** Hidden while a question of the message can still be answered; outdated questions do not matter. */
export const getMessageToolbarVisible = (message: ChatMessage, situation: ToolbarSituation): boolean =>
  !situation.isStreaming &&
  !situation.isSelecting &&
  !isComposerInterruptHostMessage(situation.composerInterrupt, message.id) &&
  Boolean(
    textOrEmpty(message.status) ||
    textOrEmpty(message.message) ||
    listOrEmpty(message.interrupts).length ||
    message.type === 'CANCELLED',
  );

/** Returns the buttons of a message in order. */
export function toolbarActions(message: ChatMessage, situation: ToolbarSituation): ToolbarAction[] {
  const { type } = message;
  const isMine = situation.ownChat && situation.mode === 'normal';
  const isStored = isStoredByService(message);
  const isAvailable: Record<ToolbarAction, boolean> = {
    're-edit': isMine && type !== 'VIOLATION',
    copy: true,
    favourite: isMine && isStored && !situation.isNativePhone,
    like: isMine && isStored && type === 'SYSTEM',
    dislike: isMine && isStored && type === 'SYSTEM',
    'select-text':
      situation.isNativePhone &&
      situation.mode === 'normal' &&
      type === 'SYSTEM' &&
      textOrEmpty(message.message) !== '',
    share: situation.mode === 'normal' && isStored && type !== 'VIOLATION' && type !== 'ERROR',
    delete: isMine,
  };
  return (Object.keys(isAvailable) as ToolbarAction[]).filter((action) => isAvailable[action]);
}
