import type { OutreachQuickStartJob } from '../../model/quick-start';

/** The notice after a creation, including what the assistant still needs. */
export function createdNotice(
  name: string,
  { result }: OutreachQuickStartJob,
): { text: string; type: 'success' | 'info' } {
  const count = Number(result?.enrolled_count) || 0;
  if (result?.needs_mailbox) return { text: `已创建「${name}」，绑定发信邮箱后即可开始发信`, type: 'info' };
  const pool = result?.planning_started
    ? `并入池 ${count} 家潜客，正在后台生成触达计划`
    : `并规划 ${count} 家潜客触达`;
  return { text: `已创建「${name}」${count > 0 ? pool : ''}`, type: 'success' };
}
