/** Matches blocks whose first letter is Arabic or Hebrew; tags, symbols and numbers before it are ignored. */
const RIGHT_TO_LEFT_BLOCK =
  /<((?:p|h[1-6]|ul|ol)(?: style="[^"]*")?)>(?=(?:<(?!\/(?:p|h[1-6]|ul|ol)>)[^>]*>|&\w+;|[^<&\p{L}])*(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}])/gu;

/** Sets the direction of right-to-left blocks without one, as in the client. */
export const addTextDirections = (html: string): string =>
  html.replace(RIGHT_TO_LEFT_BLOCK, '<$1 dir="rtl">');
