import { escapeHtml } from '../../core/responses';
import { decodeEntities } from '../../prospects/import/xml-entities';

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

const textOf = (html: string): string =>
  decodeEntities(html.replaceAll(/<br\s*\/?>/gi, '\n').replaceAll(/<[^>]*>/g, '')).trim();
export const paragraphOf = (text: string): Paragraph => ({
  html: `<p>${escapeHtml(text).replaceAll('\n', '<br>')}</p>`,
  text,
});

export function readMail(html: string): MailParts {
  const blocks = html.match(/<p\b[^>]*>.*?<\/p>|(?:(?!<p\b).)+/gs) ?? [];
  const paragraphs = blocks.map((block) => ({ html: block, text: /^<p\b/.test(block) ? textOf(block) : '' }));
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
  /<(?!\/?(?:p|br)\b)/i.test(html) ? [text] : text.split(/(?<=[.?!]["”’)]*)\s+(?=["“(]?[A-Z])/);

/** Keeps the sentences that pass, and removes empty paragraphs. */
export const keepSentences = (
  paragraphs: readonly Paragraph[],
  isKept: (sentence: string) => boolean,
): Paragraph[] =>
  paragraphs.flatMap((paragraph) => {
    const all = sentencesOf(paragraph);
    const kept = all.filter(isKept);
    return kept.length === all.length ? paragraph : kept.length ? paragraphOf(kept.join(' ')) : [];
  });
