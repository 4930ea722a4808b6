import { escapeHtml } from '../../core';
import { countOf, positionOf } from '../../edit-requests/read-request';
import { plainText } from './plain-text';

/** A paragraph of a mail, or other content between paragraphs, such as a picture. */
export interface Paragraph {
  html: string;
  /** '' for other content. */
  text: string;
}
export interface MailParts {
  /** Empty, or the paragraph with the greeting. */
  greeting: Paragraph[];
  body: Paragraph[];
  signature: Paragraph[];
}

const GREETING = /^(?:Hi|Hello|Dear|Good (?:morning|day))\b[^.?!]*$/;
const CLOSING = /^(?:(?:best|kind|warm)(?: regards| wishes)?|regards|sincerely|thanks|cheers),?(?:\n|$)/i;
/** A signature without a closing, as templates have it. */
const NAME = /^\p{Lu}[^.?!,]{1,40}$/u;

export const paragraphOf = (text: string): Paragraph => ({
  html: `<p>${escapeHtml(text).replaceAll('\n', '<br>')}</p>`,
  text,
});

export function readMail(mail: string): MailParts {
  const blocks = mail.match(/<p\b[^>]*>.*?<\/p>|(?:(?!<p\b).)+/gs) ?? [];
  const paragraphs = blocks.map((html) => ({ html, text: /^<p\b/.test(html) ? plainText(html) : '' }));
  const start = GREETING.test(paragraphs[0]?.text ?? '') ? 1 : 0;
  const closing = paragraphs.findIndex(({ text }) => CLOSING.test(text));
  const end = closing >= 0 ? closing : paragraphs.length - Number(NAME.test(paragraphs.at(-1)?.text ?? ''));
  return {
    greeting: paragraphs.slice(0, start),
    body: paragraphs.slice(start, end),
    signature: paragraphs.slice(Math.max(start, end)),
  };
}
export const writeMail = ({ greeting, body, signature }: MailParts): string =>
  [...greeting, ...body, ...signature].map(({ html }) => html).join('');

/** The sentences of a paragraph. Formatted text stays in one piece. */
export const sentencesOf = ({ html, text }: Paragraph): string[] =>
  /<(?!\/?(?:p|br)\b)/i.test(html) ? [text] : text.split(/(?<=[.?!]["”’)]*)\s+(?=["“(]?(?!Ltd\b)[A-Z])/);

/** The sentences that a request names by their place: "第二段", "最后两句", "开头"; [] if there are none. */
export function partNamedIn(request: string, body: readonly Paragraph[]): string[] | undefined {
  if (/(?:最后|[结末]尾|那)[的那个]*问题/.test(request))
    return body
      .flatMap(sentencesOf)
      .filter((one) => one.endsWith('?'))
      .slice(-1);
  const paragraph = positionOf(request, '自然段|段');
  const sentences = (paragraph === undefined ? body : body.slice(paragraph).slice(0, 1)).flatMap(sentencesOf);
  const sentence =
    positionOf(request, '句') ?? (/开头/.test(request) ? 0 : /结尾/.test(request) ? -1 : undefined);
  const count = countOf(request, '句') ?? 0;
  if (sentence === undefined && count && /最后|后面|末尾/.test(request)) return sentences.slice(-count);
  if (sentence === undefined && count && /[前头]/.test(request)) return sentences.slice(0, count);
  if (sentence === undefined) return paragraph === undefined ? undefined : sentences;
  return sentences.slice(sentence).slice(0, 1);
}
