/** Blocks whose first letter is Arabic or Hebrew, whatever stands before it: other tags, signs, numbers. */
const BEGINS_RIGHT =
  /<((?:p|h[1-6]|ul|ol)(?: style="[^"]*")?)>(?=(?:<(?!\/(?:p|h[1-6]|ul|ol)>)[^>]*>|&\w+;|[^<&\p{L}])*(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}])/gu;

/** Gives what was written without a direction the one that the client shows. */
export const withDirections = (html: string): string => html.replace(BEGINS_RIGHT, '<$1 dir="rtl">');
