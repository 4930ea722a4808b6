export const DEFAULT_CUSTOM_INPUT_PLACEHOLDER = '输入自定义项，回车确认';
const CONFIRM_HINT = '回车确认';
const LEGACY_ADD_HINT = '回车添加';
const TRAILING_NOISE = /[，,。；;….\s]+$/;

/** Ensures that the placeholder of a custom entry mentions the Enter key. */
export function formatCustomInputPlaceholder(text?: string | null): string {
  const given = text?.trim() ?? '';
  if (given.includes(CONFIRM_HINT)) return given;
  if (given.includes(LEGACY_ADD_HINT)) return given.replaceAll(LEGACY_ADD_HINT, CONFIRM_HINT);
  const bare = given.replace(TRAILING_NOISE, '');
  return bare ? `${bare}，${CONFIRM_HINT}` : DEFAULT_CUSTOM_INPUT_PLACEHOLDER;
}
