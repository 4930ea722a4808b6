import { resolveOutreachEmailAuthoringMode } from './authoring-mode';
import type { StoredOutreachPromptSlots } from './form';

/** Names the settings that are missing for sending mails; null if complete. They are not required to resume work. */
export function outreachResumeBlockMessage(
  slots: StoredOutreachPromptSlots | null | undefined,
): string | null {
  const { schedule, email } = slots ?? {};
  if (schedule?.channels?.length && !schedule.channels.includes('email')) return null;
  const isWrittenByAssistant = resolveOutreachEmailAuthoringMode(email?.email_designer) !== 'template';
  const hints = [
    !schedule?.email_account_id && '在「渠道与账号」里选择邮箱账号',
    isWrittenByAssistant && !email?.signature?.trim() && '在「内容模板」里填写邮件签名',
  ].filter(Boolean);
  return hints.length ? `工作可以先恢复。请打开任务配置，${hints.join('，')}，保存后再发开发信。` : null;
}
