import type { OutreachQuickStartJob } from '../../model/quick-start';

export const CREATION_FAILED = '创建或匹配潜客失败，可重试或调整条件';

interface CreationFacts {
  /** The user's draft stays, because the assistant was created from another one, or may have been. */
  keepsDraft: boolean;
  isUsedDraftKnown: boolean;
  isNotificationSaved: boolean;
}
type NoticeType = 'success' | 'info' | 'warning';

function resultOf(name: string, { result }: OutreachQuickStartJob): { text: string; type: NoticeType } {
  const count = Number(result?.enrolled_count) || 0;
  if (result?.needs_mailbox) return { text: `已创建「${name}」，绑定发信邮箱后即可开始发信`, type: 'info' };
  const pool = result?.planning_started
    ? `并入池 ${count} 家潜客，正在后台生成触达计划`
    : `并规划 ${count} 家潜客触达`;
  return { text: `已创建「${name}」${count > 0 ? pool : ''}`, type: 'success' };
}

/**
 * The notice after a creation, including what the assistant still needs. It contains everything, since a second notice would
 * replace the first.
 */
export function createdNotice(
  name: string,
  job: OutreachQuickStartJob,
  { keepsDraft, isUsedDraftKnown, isNotificationSaved }: CreationFacts,
): { text: string; type: NoticeType } {
  const { text, type } = resultOf(name, job);
  const sentences = [
    text,
    !isNotificationSaved && '通知与执行策略保存失败，请重新编辑保存',
    keepsDraft &&
      (isUsedDraftKnown
        ? '它用的是提交时的内容；之后写的内容没有用上，仍留在新建页面'
        : '它可能没有用上最后写的内容，请先查看助手；最后写的内容仍留在新建页面'),
  ].filter(Boolean);
  return { text: sentences.join('。'), type: isNotificationSaved && !keepsDraft ? type : 'warning' };
}
