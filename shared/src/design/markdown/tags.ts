const KNOWN =
  /^<\/?(?:a|abbr|address|article|aside|audio|b|big|blockquote|body|br|button|canvas|caption|center|cite|code|col|colgroup|dd|del|details|dfn|div|dl|dt|em|embed|fieldset|figcaption|figure|font|footer|form|h[1-6]|head|header|hr|html|i|iframe|img|input|ins|kbd|label|legend|li|link|main|mark|math|meta|nav|object|ol|optgroup|option|p|param|picture|pre|q|s|samp|script|section|select|small|source|span|strike|strong|style|sub|summary|sup|svg|table|tbody|td|textarea|tfoot|th|thead|time|title|tr|track|tt|u|ul|var|video|wbr)(?=[\s/>])/i;
export const isKnownTag = (text: string): boolean => KNOWN.test(text);
/** Whether a tag separates the texts around it: "<li>100</li><li>200</li>" must not become 100200. */
export const isBlockTag = (tag: string): boolean =>
  /^<\/?(?:blockquote|d[dlt]|details|div|h[1-6]|li|ol|p|section|summary|table|t[dhr]|ul)(?=[\s/>])/i.test(
    tag,
  );
/** Whether it is an HTML tag; "<客户名>" and "<T8>" are text. */
export const isTag = (text: string): boolean => /^<[!?]/.test(text) || isKnownTag(text);
