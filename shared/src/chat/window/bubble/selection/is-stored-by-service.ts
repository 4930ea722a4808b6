import type { ChatMessage } from '@/conversation/types';

/** True if the service has stored the message, so that its id can be used in requests. */
export const isStoredByService = ({ id, waiting, failed }: ChatMessage): boolean =>
  !waiting && !failed && Number.isSafeInteger(Number(id)) && Number(id) > 0;
