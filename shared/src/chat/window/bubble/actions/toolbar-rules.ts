import { isComposerInterruptHostMessage } from '@/conversation/interrupts';
import type { ChatMessage, ComposerInterrupt } from '@/conversation/types';
import { listOf, textOf } from '@/platform/text-of';
import { isKnownToService } from '../picking/known-to-service';

export type ToolbarAction =
  | 're-edit'
  | 'copy'
  | 'favourite'
  | 'like'
  | 'dislike'
  | 'select'
  | 'share'
  | 'delete';

export interface ToolbarSituation {
  /** The answer is still being written. */
  isArriving: boolean;
  /** Messages are being picked, or a favourite is shown. */
  isPicking: boolean;
  composerInterrupt: ComposerInterrupt | null;
  ownChat: boolean;
  mode: 'normal' | 'sharing';
  isPhone: boolean;
}

/** A question that can still be answered comes first; one that nobody can answer any more hides nothing. */
export const getMessageToolbarVisible = (message: ChatMessage, situation: ToolbarSituation): boolean =>
  !situation.isArriving &&
  !situation.isPicking &&
  !isComposerInterruptHostMessage(situation.composerInterrupt, message.id) &&
  Boolean(
    textOf(message.status) ||
    textOf(message.message) ||
    listOf(message.interrupts).length ||
    message.type === 'CANCELLED',
  );

/** The buttons under a message, in their order. */
export function toolbarActions(message: ChatMessage, situation: ToolbarSituation): ToolbarAction[] {
  const { type } = message;
  const isMine = situation.ownChat && situation.mode === 'normal';
  const isKnown = isKnownToService(message);
  const shown: Record<ToolbarAction, boolean> = {
    're-edit': isMine && type !== 'VIOLATION',
    copy: true,
    favourite: isMine && isKnown && !situation.isPhone,
    like: isMine && isKnown && type === 'SYSTEM',
    dislike: isMine && isKnown && type === 'SYSTEM',
    select:
      situation.isPhone && situation.mode === 'normal' && type === 'SYSTEM' && textOf(message.message) !== '',
    share: situation.mode === 'normal' && isKnown && type !== 'VIOLATION' && type !== 'ERROR',
    delete: isMine,
  };
  return (Object.keys(shown) as ToolbarAction[]).filter((action) => shown[action]);
}
