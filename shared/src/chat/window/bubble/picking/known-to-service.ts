import type { ChatMessage } from '@/conversation/types';

/** The service knows the message: only then may its id be sent. */
export const isKnownToService = ({ id, waiting, failed }: ChatMessage): boolean =>
  !waiting && !failed && Number.isSafeInteger(Number(id)) && Number(id) > 0;
