import type { ChatMessage } from '@/conversation/types';
import { isStoredByService } from '../bubble/picking/is-stored-by-service';

/** Every message that can be kept or shared, newest first: the last one, the oldest, names a share. */
export const allPicks = (messages: readonly ChatMessage[]): number[] =>
  messages
    .filter(isStoredByService)
    .map(({ id }) => Number(id))
    .toReversed();
