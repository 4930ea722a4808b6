import type { ChatMessage } from '@/conversation/types';
import { isKnownToService } from '../bubble/picking/known-to-service';

/** Every message that can be kept or shared, newest first: the last one, the oldest, names a share. */
export const allPicks = (messages: readonly ChatMessage[]): number[] =>
  messages
    .filter(isKnownToService)
    .map(({ id }) => Number(id))
    .toReversed();
