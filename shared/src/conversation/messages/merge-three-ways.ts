import type { ChatMessage } from '../types';
import { mergeChatMessageFilesPreferOrigin } from './merge-message-files';
import { mergeInterrupts } from './merge-interrupts';
import { mergeServerMessage } from './merge-server-messages';
import { hasSameContent } from './same-content';
import { findStoredCopies, isUnsent } from './unsent-messages';

interface ServerRead {
  /** The chat's messages when the request was sent. */
  before: ChatMessage[];
  /** The service's response. */
  server: ChatMessage[];
  /** The chat's messages now. */
  now: ChatMessage[];
  /** Whether the answer is still streaming, so that its text is complete up to a known frame. */
  isRunning(id: string): boolean;
}

const byId = (messages: ChatMessage[]) => new Map(messages.map((message) => [String(message.id), message]));
const TEXTS = ['message', 'status', 'report_preview_markdown'] as const;

/**
 * Merges the service's messages with changes made here during the request: deleted messages stay deleted, new
 * and unsent ones stay, changed fields keep their change, and a streaming answer keeps its text.
 */
export function mergeServerDataWithMemory({ before, server, now, isRunning }: ServerRead): ChatMessage[] {
  const old = byId(before);
  const held = byId(now);
  const copies = findStoredCopies(now, server);
  const originals = new Map([...copies].map(([unsent, copy]) => [copy, unsent]));

  const merged = server.flatMap((sent): ChatMessage[] => {
    const id = String(sent.id);
    const known = held.get(id);
    if (known) {
      const next = isRunning(id)
        ? { ...withoutTexts(sent), ...known, id: sent.id, ...resultsSoFar(known, sent) }
        : mergeMessage(sent, known, old.get(id));
      // Unchanged messages keep their identity, so their rows do not re-render.
      return [hasSameContent(next, known) ? known : next];
    }
    if (old.has(id)) return [];
    const original = originals.get(sent);
    return [original ? withSentFiles(sent, original) : sent];
  });

  const listed = byId(server);
  const isLocalOnly = (message: ChatMessage) => {
    const id = String(message.id);
    return !listed.has(id) && !copies.has(message) && (!old.has(id) || isUnsent(message) || isRunning(id));
  };
  return insertInPlace(merged, now, isLocalOnly);
}

/** Removes the texts that the stream delivers, including those that it has not started yet. */
function withoutTexts(sent: ChatMessage): ChatMessage {
  const { status: _status, report_preview_markdown: _preview, tool_text: _tool, ...rest } = sent;
  return rest;
}

/** After a restart, the stored copy of a running answer may lack results. */
function resultsSoFar(known: ChatMessage, sent: ChatMessage): Partial<ChatMessage> {
  const interrupts = mergeInterrupts(known.interrupts, sent.interrupts);
  const isBehind = (sent.actions?.length ?? 0) > (known.actions?.length ?? 0);
  return { ...(interrupts ? { interrupts } : {}), ...(isBehind ? { actions: sent.actions } : {}) };
}

const withSentFiles = (sent: ChatMessage, original: ChatMessage): ChatMessage =>
  original.files?.length
    ? { ...sent, files: mergeChatMessageFilesPreferOrigin(sent.files, original.files) }
    : sent;

function mergeMessage(sent: ChatMessage, known: ChatMessage, old: ChatMessage | undefined): ChatMessage {
  const merged: ChatMessage = mergeServerMessage(sent, known);
  const fields = merged as unknown as Record<string, unknown>;
  // A finished answer uses the service's text, which corrects anything duplicated or missed during streaming.
  const finished = !sent.thinking && !sent.isGenerating;
  if (finished) for (const name of TEXTS) if (sent[name]) fields[name] = sent[name];
  if (known !== old) {
    const earlier = (old ?? {}) as Record<string, unknown>;
    for (const [name, value] of Object.entries(known)) {
      if (name !== 'id' && value !== earlier[name]) fields[name] = value;
    }
  }
  return merged;
}

/** Inserts local messages after the neighbour that they follow here. */
function insertInPlace(
  merged: ChatMessage[],
  now: ChatMessage[],
  isLocalOnly: (message: ChatMessage) => boolean,
): ChatMessage[] {
  const result = [...merged];
  now.forEach((message, index) => {
    if (!isLocalOnly(message)) return;
    const present = new Set(result.map((other) => String(other.id)));
    const neighbour = now.slice(0, index).findLast((other) => present.has(String(other.id)));
    const behind = neighbour ? result.findIndex((other) => String(other.id) === String(neighbour.id)) : -1;
    result.splice(behind < 0 ? result.length : behind + 1, 0, message);
  });
  return result;
}
