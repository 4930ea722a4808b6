import { recordOrUndefined } from '../../api/result';
import { textIn, type Fields } from './frames';
import type { ToolPresentations } from './journal';
import type { LogEntry } from './log-entry';

/** Titles of tools that the service does not describe. */
const DEFAULT_TITLES = new Map([
  ['bash', '正在执行命令行任务'],
  ['kb_sandbox_read', '正在阅读知识库内容'],
  ['kb_sandbox_write', '正在写知识库内容'],
  ['kb_sandbox_bash', '正在执行命令行任务'],
  ['kb_search', '正在检索知识库'],
  ['kb_outline', '正在查看知识库目录'],
  ['skill', '正在加载技能'],
  ['get_goal', '正在确认目标'],
  ['get_page_meta', '正在查看页面信息'],
  ['set_page_meta', '正在声明页面信息'],
  ['write_outline', '正在整理知识库目录'],
  ['web_search', '正在搜索外部资料'],
  ['web_fetch', '正在阅读外部网页'],
  ['ask_user_question', '正在向你确认'],
]);
const EDITING_TOOLS = ['kb_sandbox_write', 'set_page_meta', 'write_outline'];

export const presentationsIn = (list: unknown): ToolPresentations =>
  new Map(
    (Array.isArray(list) ? list : []).flatMap((item) => {
      const { wireName, title, kind } = recordOrUndefined(item) ?? {};
      return typeof wireName === 'string' ? [[wireName, { title: textIn(title), kind: textIn(kind) }]] : [];
    }),
  );

/** The arguments of a tool's call, which are a JSON text or a record. */
export function argumentsOf({ data }: LogEntry): Fields {
  const value = data['arguments'];
  try {
    return recordOrUndefined(typeof value === 'string' ? JSON.parse(value) : value) ?? {};
  } catch {
    return {};
  }
}

export const toolNameOf = ({ data }: LogEntry): string =>
  textIn(data['name']) ?? textIn(recordOrUndefined(data['message'])?.['name']) ?? '';

/** What the user sees while the tool is running. */
export const toolTitleOf = (call: LogEntry, presentations: ToolPresentations): string =>
  presentations.get(toolNameOf(call))?.title?.trim() ||
  DEFAULT_TITLES.get(toolNameOf(call)) ||
  textIn(argumentsOf(call)['description']) ||
  '正在处理';

/** Whether the entry is the call of a tool that changes the knowledge base. */
export function isEdit(entry: LogEntry, presentations: ToolPresentations): boolean {
  if (entry.type !== 'tool/call') return false;
  const name = toolNameOf(entry);
  const kind = presentations.get(name)?.kind;
  return kind ? kind === 'edit' : EDITING_TOOLS.includes(name);
}
