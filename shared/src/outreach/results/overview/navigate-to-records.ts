import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { readPageQuery } from '@/routing/web-path';
import { buildOutreachDetailUrl } from '../../detail-url';

const TAB = 'email_records';
/** The id that an address has for all assistants. */
const ALL_ASSISTANTS = 0;

/** Opens a company's mails if the overview has no `onOpenEmailRecords`. The workbench always passes one. */
export function navigateToRecords(
  agentId: number | null,
  companyBasicId: number,
  recordId: number | null,
): void {
  const isOnRecordsTab = readPageQuery('tab') === TAB;
  if (isOnRecordsTab && recordId === null && readPageQuery('company_basic_id') === String(companyBasicId))
    return showGlobalToast('当前已在查看该客户的发信记录', 'info');
  const address = buildOutreachDetailUrl(agentId ?? ALL_ASSISTANTS, {
    tab: TAB,
    companyBasicId,
    recordId: recordId ?? undefined,
  });
  navigation.navigate(address, { replace: isOnRecordsTab });
  if (isOnRecordsTab)
    showGlobalToast(recordId === null ? '已切换为查看该客户的发信记录' : '已定位到该封发信记录', 'success');
}
