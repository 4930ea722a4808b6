/** A list that could not be read is no empty list: nothing is counted then. */
export function joinHint(title: string, hasFailed: boolean, count: number): string {
  if (hasFailed) return `「${title}」里的潜客加载失败，请关闭后重试。`;
  return `这张「${title}」里找到 ${count} 家潜客，选择要加入触达池的公司（默认全选）。加入后会按当前触达助手配置立即启动触达计划。`;
}
