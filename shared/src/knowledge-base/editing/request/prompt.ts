import { MAX_QUOTE_CHARS } from '../quotes/anchor';
import { quotedText, sectionLabelOf, type EditQuote } from '../quotes/quote';

/**
 * A request is sent as one text that starts with its quotes. The service's copy is parsed back from the same format.
 */

const MAX_QUOTE_BYTES = 4096;
/** Limit of the typed text. Longer ones are not sent; `buildPrompt` would cut them. */
export const MAX_INPUT_BYTES = 4096;
const MAX_PROMPT_BYTES = 16384;
const TRUNCATED_MARK = '（引用已截断）';

const encoder = new TextEncoder();
export const utf8Bytes = (text: string): number => encoder.encode(text).length;
/** Truncates without splitting a character. */
const truncateBytes = (text: string, bytes: number): string =>
  text.slice(0, encoder.encodeInto(text, new Uint8Array(bytes)).read);

/** What follows a ">" that means "more than" and is no quote mark, as in ">100", "> $100" and ">= 100". */
const AMOUNT = String.raw`(?:=|[^\S\n]?(?:[A-Z]{2,3}[^\S\n]?)?[$¥￥€£]?\d)`;
const QUOTE_MARKS = new RegExp(String.raw`^(?:[^\S\n]*>(?!${AMOUNT})[^\S\n]?)+`, 'gm');
const MORE_THAN = new RegExp(String.raw`^([^\S\n]*)>(?=${AMOUNT})`, 'gm');
/** Removes quote marks from typed lines and writes "more than" as "＞", so that these lines are not parsed as quotes. */
const stripQuotePrefixes = (text: string): string => text.replace(QUOTE_MARKS, '').replace(MORE_THAN, '$1＞');

/** The typed text as it is sent. */
export const typedRequest = (text: string): string => stripQuotePrefixes(text).trim();

/** Truncates a quote that is too long; returns any other one itself. */
function clampQuote(quote: EditQuote): EditQuote {
  const fullText = quotedText(quote);
  const exact = truncateBytes(fullText.slice(0, MAX_QUOTE_CHARS), MAX_QUOTE_BYTES);
  return exact === fullText ? quote : { ...quote, exact: exact + TRUNCATED_MARK, lines: undefined };
}

const formatQuote = (quote: EditQuote, index: number, quotes: readonly EditQuote[]): string =>
  [
    `【引用 ${index + 1}/${quotes.length} · ${sectionLabelOf(quote)}】`,
    `页面：${quote.pagePath}`,
    ...quotedText(quote)
      .split('\n')
      .map((line) => `> ${line}`),
  ].join('\n');
const compose = (quotes: readonly EditQuote[], text: string): string =>
  [...quotes.map(formatQuote), ...(text ? [text] : [])].join('\n\n');

/**
 * Builds the text of a request. Without quotes it names the open page, because one conversation edits all pages and
 * "这一页" would be ambiguous between windows.
 * @returns `truncated` if a quote or the text was cut
 */
export function buildPrompt(
  draft: { text: string; quotes: readonly EditQuote[] },
  pagePath: string | null = null,
): { text: string; truncated: boolean } {
  const typed = typedRequest(draft.text);
  const text = truncateBytes(typed, MAX_INPUT_BYTES);
  let quotes = draft.quotes.map(clampQuote);
  const isTooLong = () => utf8Bytes(compose(quotes, text)) > MAX_PROMPT_BYTES;
  while (quotes.length > 1 && isTooLong()) quotes = quotes.slice(0, -1);
  return {
    text: quotes.length || !pagePath ? compose(quotes, text) : `页面：${pagePath}\n\n${text}`,
    truncated:
      text !== typed ||
      quotes.length < draft.quotes.length ||
      quotes.some((quote, index) => quote !== draft.quotes[index]),
  };
}

interface SentRequest {
  quotes: { section: string; text: string }[];
  text: string;
}
/** A quote as `formatQuote` writes it, with the empty line that follows. */
const QUOTE = /^【引用 \d+\/\d+ · (.+)】\n页面：[^\n]*\n((?:> [^\n]*(?:\n|$))+)\n?/;
const PAGE = /^页面：\/wiki\/.+\.md\n\n/;

/** Parses a request built by `buildPrompt`. Any other text is a request without quotes. */
export function parseEditUserMessage(sent: string): SentRequest {
  let text = sent.replace(/\r\n?/g, '\n');
  const quotes: SentRequest['quotes'] = [];
  for (let match = QUOTE.exec(text); match; match = QUOTE.exec(text)) {
    const [whole, section = '', lines = ''] = match;
    quotes.push({ section, text: lines.replace(/\n$/, '').replace(/^> /gm, '') });
    text = text.slice(whole.length);
  }
  return { quotes, text: quotes.length ? text.trim() : text.replace(PAGE, '') };
}
