import { recordOrUndefined } from '../../api/result';
import { textIn, type Fields } from './frames';
import type { ToolDescriptions } from './journal';
import type { EditEvent } from './log-entry';

const TOOL_FALLBACK_TITLE = '正在处理';
/** Used until the service's descriptions have loaded, and for tools that it does not describe. */
const FALLBACK_DESCRIPTIONS: ToolDescriptions = new Map([
  ['bash', { title: '正在执行命令行任务', kind: 'execute' }],
  ['kb_sandbox_read', { title: '正在阅读知识库内容', kind: 'read' }],
  ['kb_sandbox_write', { title: '正在写知识库内容', kind: 'edit' }],
  ['kb_sandbox_bash', { title: '正在执行命令行任务', kind: 'execute' }],
  ['kb_search', { title: '正在检索知识库', kind: 'search' }],
  ['kb_outline', { title: '正在查看知识库目录', kind: 'search' }],
  ['skill', { title: '正在加载技能', kind: 'other' }],
  ['get_goal', { title: '正在确认目标', kind: 'other' }],
  ['get_page_meta', { title: '正在查看页面信息', kind: 'read' }],
  ['set_page_meta', { title: '正在声明页面信息', kind: 'edit' }],
  ['write_outline', { title: '正在整理知识库目录', kind: 'edit' }],
  ['web_search', { title: '正在搜索外部资料', kind: 'search' }],
  ['web_fetch', { title: '正在阅读外部网页', kind: 'fetch' }],
  ['ask_user_question', { title: '正在向你确认', kind: 'other' }],
]);

export const parseToolDescriptions = (list: unknown): ToolDescriptions =>
  new Map(
    (Array.isArray(list) ? list : []).flatMap((item) => {
      const { wireName, title, kind } = recordOrUndefined(item) ?? {};
      return typeof wireName === 'string' ? [[wireName, { title: textIn(title), kind: textIn(kind) }]] : [];
    }),
  );

/** The arguments of a tool's call, which are a JSON text or a record. */
export function argumentsOf({ data }: EditEvent): Fields {
  const value = data['arguments'];
  try {
    return recordOrUndefined(typeof value === 'string' ? JSON.parse(value) : value) ?? {};
  } catch {
    return {};
  }
}

export const toolNameOf = ({ data }: EditEvent): string =>
  textIn(data['name']) ?? textIn(recordOrUndefined(data['message'])?.['name']) ?? '';

/** What the user sees while the tool is running, and what kind of work it does. */
export function describeToolCall(call: EditEvent, toolDescriptions: ToolDescriptions) {
  const name = toolNameOf(call);
  const received = toolDescriptions.get(name);
  const fallback = FALLBACK_DESCRIPTIONS.get(name);
  return {
    title:
      received?.title?.trim() ||
      fallback?.title ||
      textIn(argumentsOf(call)['description']) ||
      TOOL_FALLBACK_TITLE,
    kind: received?.kind ?? fallback?.kind ?? null,
  };
}

/** Whether the entry is the call of a tool that changes the knowledge base. */
export const isEdit = (entry: EditEvent, toolDescriptions: ToolDescriptions): boolean =>
  entry.type === 'tool/call' && describeToolCall(entry, toolDescriptions).kind === 'edit';
