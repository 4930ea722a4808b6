const ELEMENTS =
  '!doctype|html|head|body|div|p|span|table|thead|tbody|tr|td|th|img|a|br|ul|ol|li|h[1-6]|blockquote|strong|em|u|s|del|code|pre|hr';
const OPENING_TAG = new RegExp(`<(?:(?:${ELEMENTS})(?=[\\s/>]|$)|\\s+(?:${ELEMENTS})\\s*/?>)`, 'i');

/** Whether a text is HTML. Addresses such as <a@acme.com> and comparisons such as "< a week" are not tags. */
export const isRichTextHtml = (text: string): boolean => OPENING_TAG.test(text);
