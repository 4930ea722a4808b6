import { openLoginGate } from '@/routing/login-gate';
import { showGlobalToast } from '@/design/theme';
import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';
import { CHAT_ATTACHMENT_LIMIT } from '@/design/values/attachment-limit';
import { isNewChat } from '@/navigation/new-chat';
import { referenceLimit } from '@/conversation/library/file-reference';
import { getReferencedFiles } from '@/conversation/library/file-reference-draft';
import { isUploading } from '../attachments/attachment-store';
import type { ComposerStore, SendOptions } from './composer-store';

/** Returns whether the membership allows sending ("fine"), or what to offer after it has expired. */
function getMembership(
  { credit, navigation }: ComposerStore,
  isNarrow = false,
): 'fine' | 'try-agents' | 'renew' {
  const areAgentsFree = isAgentRunFreePeriod();
  const isAgentChat = Boolean(navigation.getState().selectedConversation?.agent_id);
  if (!credit.getState().account?.member_expired || (areAgentsFree && isAgentChat)) return 'fine';
  // Narrow layouts have no room for the offer of the agents.
  return areAgentsFree && !isNarrow ? 'try-agents' : 'renew';
}

export const hasExpiredMembership = (composer: ComposerStore): boolean =>
  composer.auth.getState().isAuthenticated && getMembership(composer) !== 'fine';

/**
 * Reloads the membership, which may have been renewed on another device. Returns false if the draft or the chat
 * changed meanwhile, or if it is being reloaded already.
 */
export async function refreshMembership(
  composer: ComposerStore,
  messageText: string,
  { promptQuotes }: SendOptions,
): Promise<boolean> {
  const { chat, navigation, attachments, credit, text } = composer;
  if (composer.getState().isRefreshingMembership) return false;
  composer.fillIfEmpty(messageText, promptQuotes);
  const readDraft = () => [
    navigation.getState().selectedConversationId,
    text(),
    chat.getState().composerQuotes,
    attachments.getState().attachments,
    getReferencedFiles(),
  ];
  const atPress = readDraft();
  composer.setState({ isRefreshingMembership: true });
  await credit.getState().refreshCredit();
  composer.setState({ isRefreshingMembership: false });
  return readDraft().every((part, index) => part === atPress[index]);
}

/** Returns why the attachments in the composer cannot be sent, or null if they can. */
function getAttachmentError({ attachments }: ComposerStore, { promptQuotes }: SendOptions): string | null {
  // Another screen's request leaves them in the composer.
  if (promptQuotes) return null;
  if (isUploading(attachments.getState())) return '附件上传中，请稍候';
  // Editing a sent question adds its files to those already attached.
  if (attachments.getState().attachments.length > CHAT_ATTACHMENT_LIMIT)
    return `最多只能选择${CHAT_ATTACHMENT_LIMIT}个附件`;
  const limit = referenceLimit();
  return getReferencedFiles().length > limit ? `单条消息最多引用 ${limit} 个文件` : null;
}

/** Returns true if the message cannot be sent now, after telling the user why. */
export function isSendBlocked(composer: ComposerStore, options: SendOptions): boolean {
  if (!composer.auth.getState().isAuthenticated) {
    openLoginGate();
    return true;
  }
  const membership = getMembership(composer, options.isNarrow);
  if (membership === 'renew') {
    showGlobalToast('您的会员已过期，请充值', 'error');
    options.onRenew?.();
    return true;
  }
  if (membership === 'try-agents') {
    showGlobalToast('您的会员已过期，但在智能体免费体验期间，可以继续使用智能体功能。', 'error');
    composer.setState({ offersAgents: true });
    return true;
  }
  const attachmentError = getAttachmentError(composer, options);
  if (attachmentError) {
    showGlobalToast(attachmentError, 'error');
    return true;
  }
  if (composer.getState().isCreating && isNewChat(composer.navigation.getState().selectedConversationId)) {
    showGlobalToast('上一个新对话还在创建，请稍候再发', 'info');
    return true;
  }
  return false;
}
