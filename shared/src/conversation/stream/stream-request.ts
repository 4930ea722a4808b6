import { getCachedDeviceInfoHeaders, WEB_API_BASE_URL } from '@/core/http';
import type { StreamRequest } from '@/core/http/stream-reader';
import type { StreamStartOptions } from '../stream-state';

/** Builds the request that starts, resumes or replays an answer. `lastEventId` is the last frame received. */
export async function buildStreamRequest(
  options: StreamStartOptions,
  lastEventId: string | undefined,
): Promise<StreamRequest> {
  return {
    url: buildUrl(options, lastEventId),
    body: buildBody(options),
    headers: {
      'Content-Type': 'application/json',
      Accept: 'text/event-stream',
      'Cache-Control': 'no-cache',
      'X-Requested-With': 'XMLHttpRequest',
      Authorization: `Bearer ${options.accessToken}`,
      ...(await getCachedDeviceInfoHeaders()),
    },
  };
}

function buildUrl(options: StreamStartOptions, lastEventId: string | undefined): string {
  const { chatId, mode, isResume } = options;
  const token = clientToken(options);
  const query = new URLSearchParams({
    // Whether to continue a running answer instead of starting one.
    ...(mode === 'replay' ? {} : { check: String(Boolean(isResume)) }),
    ...(lastEventId ? { lastEventId } : {}),
    ...(token ? { client_token: token } : {}),
  });
  return `${WEB_API_BASE_URL}/chats/${encodeURIComponent(chatId)}/${mode === 'replay' ? 'replay' : 'messages'}?${query}`;
}

/**
 * Identifies a message, or the user's answer to a question, so that the service handles it only once: browsers repeat a POST whose
 * connection is reset.
 */
function clientToken({ chatId, waitingMessageId, message_id, resume_value }: StreamStartOptions) {
  if (waitingMessageId) return `${chatId}-${waitingMessageId}`;
  return resume_value && `${chatId}-${message_id}-${resume_value.resume_at}`;
}

const buildBody = (options: StreamStartOptions): string =>
  JSON.stringify({
    // The service's word for a message without text.
    message: options.message || 'empty',
    userId: options.userId,
    files: options.files,
    resume_value: options.resume_value,
    message_id: options.message_id,
    is_tendata_enabled: options.is_tendata_enabled ?? true,
    is_hunter_enabled: options.is_hunter_enabled ?? true,
    contacts_choice: options.contacts_choice,
    execution_source: options.execution_source,
    quotes: options.quotes ?? [],
    ...(options.mode === 'replay' ? { replayMessageId: options.replayMessageId } : {}),
  });
