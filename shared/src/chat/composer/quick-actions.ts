import { FilePenLine, FileSearch, Orbit, type LucideIcon } from 'lucide-react';

/** Suggested actions in an empty chat; `color` is a CSS variable. */
export const EMPTY_QUICK_ACTIONS: readonly { label: string; color: string; Icon: LucideIcon }[] = [
  { label: '客户挖掘', color: 'var(--c-pink)', Icon: Orbit },
  { label: '客户背调', color: 'var(--c-basic-blue)', Icon: FileSearch },
  { label: '写开发信', color: 'var(--c-brand-1)', Icon: FilePenLine },
];
export const QUICK_ACTIONS: readonly string[] = [
  '客户挖掘',
  '客户背调',
  '竞争对手',
  '交易风险',
  '采购节奏预测',
  '生成背调报告',
];

/**
 * Returns the text after a quick action. A prompt that ends in "：" asks for details, so typed text, such as a
 * company name, is kept after it; only a replaceable prompt in front of it is removed. Other prompts replace the
 * whole text.
 */
export function replacePrompt(typed: string, prompt: string, replaceablePrompts: readonly string[]): string {
  const previousPrompt = replaceablePrompts.find((other) => other && typed.startsWith(other)) ?? '';
  const details = typed.slice(previousPrompt.length).trim();
  return prompt.endsWith('：') ? prompt + details : prompt;
}
