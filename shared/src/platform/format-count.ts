/** Formats a number as "12,345", independent of the system's locale. */
export const formatCount = (value: number): string => value.toLocaleString('zh-CN');
