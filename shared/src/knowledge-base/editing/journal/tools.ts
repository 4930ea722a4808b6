import { recordOrUndefined } from '../../api/result';
import type { Fields } from './frames';
import type { ToolPresentations } from './journal';
import { messageOf, textIn } from './read-event';

/** Names of the assistant's steps, used if the service sends none. */
const TOOL_FALLBACK_PRESENTATIONS: ToolPresentations = {
  bash: { title: '正在执行命令行任务', kind: 'execute' },
  kb_sandbox_read: { title: '正在阅读知识库内容', kind: 'read' },
  kb_sandbox_write: { title: '正在写知识库内容', kind: 'edit' },
  kb_sandbox_bash: { title: '正在执行命令行任务', kind: 'execute' },
  kb_search: { title: '正在检索知识库', kind: 'search' },
  kb_outline: { title: '正在查看知识库目录', kind: 'search' },
  skill: { title: '正在加载技能', kind: 'other' },
  get_goal: { title: '正在确认目标', kind: 'other' },
  get_page_meta: { title: '正在查看页面信息', kind: 'read' },
  set_page_meta: { title: '正在声明页面信息', kind: 'edit' },
  write_outline: { title: '正在整理知识库目录', kind: 'edit' },
  web_search: { title: '正在搜索外部资料', kind: 'search' },
  web_fetch: { title: '正在阅读外部网页', kind: 'fetch' },
  ask_user_question: { title: '正在向你确认', kind: 'other' },
};
const TOOL_FALLBACK_TITLE = '正在处理';
const TOOL_ICONS = new Map([
  ['read', 'file'],
  ['edit', 'pen'],
  ['execute', 'terminal'],
  ['search', 'search'],
  ['fetch', 'globe'],
]);

export function presentationsOf(list: unknown): ToolPresentations {
  const entries = (Array.isArray(list) ? list : []).flatMap((item) => {
    const { wireName, title, kind } = recordOrUndefined(item) ?? {};
    return typeof wireName === 'string' ? [[wireName, { title: textIn(title), kind: textIn(kind) }]] : [];
  });
  return Object.fromEntries(entries) as ToolPresentations;
}

/** Arguments are a JSON string or a record. */
export function argumentsIn(value: unknown): Fields | undefined {
  if (typeof value !== 'string') return recordOrUndefined(value);
  try {
    return recordOrUndefined(JSON.parse(value));
  } catch {
    return undefined;
  }
}

export const toolNameOf = (data: Fields): string =>
  textIn(data['name']) ?? textIn(messageOf(data)['name']) ?? '';

const ownEntry = (table: ToolPresentations, name: string) =>
  Object.hasOwn(table, name) ? table[name] : undefined;

export function describeToolCall(
  data: Fields,
  presentations: ToolPresentations,
): { title: string; kind: string | null; icon: string } {
  const name = toolNameOf(data);
  const sent = ownEntry(presentations, name);
  const fallback = ownEntry(TOOL_FALLBACK_PRESENTATIONS, name);
  const kind = sent?.kind ?? fallback?.kind ?? null;
  return {
    title:
      (sent?.title?.trim() || fallback?.title) ??
      textIn(argumentsIn(data['arguments'])?.['description']) ??
      TOOL_FALLBACK_TITLE,
    kind,
    icon: TOOL_ICONS.get(kind ?? '') ?? 'sparkles',
  };
}
