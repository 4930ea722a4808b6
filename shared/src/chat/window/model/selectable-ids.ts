import type { ChatMessage } from '@/conversation/types';
import { isStoredByService } from '../bubble/selection/is-stored-by-service';

/** Returns the ids of all messages that can be saved or shared, newest first; a share is named after the last id. */
export const getSelectableIds = (messages: readonly ChatMessage[]): number[] =>
  messages
    .filter(isStoredByService)
    .map(({ id }) => Number(id))
    .toReversed();
