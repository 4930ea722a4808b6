const STATUS_ACTIVE_COLOR = '#16a34a';
const STATUS_ACTIVE_BG = 'rgba(34, 197, 94, 0.1)';
const STATUS_PENDING_COLOR = '#ca8a04';
const STATUS_PENDING_BG = 'rgba(234, 179, 8, 0.1)';

const TABLE_LABELS: ReadonlyMap<string, string> = new Map([
  ['active', '已激活'],
  ['pending', '待激活'],
  ['inactive', '已停用'],
  ['rejected', '已拒绝'],
]);
/** The label in the member table. */
export const getStatusLabel = (status: string): string => TABLE_LABELS.get(status) ?? status;
/** The label in the edit dialog. */
export const getAccountStatusEditLabel = (status: string): string =>
  status === 'active' ? '活跃' : getStatusLabel(status);

interface StatusStyle {
  textColor: string;
  backgroundColor: string;
  dotColor: string;
}
const style = (textColor: string, backgroundColor: string, dotColor = textColor): StatusStyle => ({
  textColor,
  backgroundColor,
  dotColor,
});
const OTHER = style('rgba(45, 54, 68, 0.5)', 'rgba(239, 242, 245, 1)', 'rgba(45, 54, 68, 0.4)');

export function getStatusStyle(status: string): StatusStyle {
  if (status === 'active') return style(STATUS_ACTIVE_COLOR, STATUS_ACTIVE_BG);
  return status === 'pending' ? style(STATUS_PENDING_COLOR, STATUS_PENDING_BG) : OTHER;
}
