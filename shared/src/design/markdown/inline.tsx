import { Fragment, type ReactNode } from 'react';
import type { Token, Tokens } from 'marked';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { decodeEntities } from './entities';
import { Formula } from './Formula';
import { normalizeMarkdownContent } from './internal-file-link';
import { drawLink } from './links';
import styles from './markdown.module.css';
import { parseInline } from './parse';
import { sourceNumber } from './references';
import { isBlockTag, isKnownTag } from './tags';

/** Tags that mean the same as markdown's own marks; the others are left out and their text stays. */
const ELEMENTS = {
  a: 'a',
  b: 'strong',
  strong: 'strong',
  i: 'em',
  em: 'em',
  u: 'u',
  s: 'del',
  del: 'del',
  sub: 'sub',
  sup: 'sup',
  mark: 'mark',
  kbd: 'kbd',
  code: 'code',
} as const;
const MARK = new RegExp(`^</?(?:${Object.keys(ELEMENTS).join('|')})(?=[\\s>])`, 'i');
/**
 * What HTML leaves to see: known tags and comments nothing, anything else ("<客户名>", "<T>") itself. What was opened and
 * never closed hides no text.
 */
export const withoutTags = (html: string, keepsMarks = false): string =>
  normalizeMarkdownContent(html)
    .replace(/<!--[\s\S]*?-->/g, '')
    .replace(/<(script|style)\b[\s\S]*?<\/\1\s*>/gi, '')
    .replace(/<[^<>]*>/g, (tag) => {
      if (!isKnownTag(tag) || (keepsMarks && MARK.test(tag))) return tag;
      return isBlockTag(tag) ? ' ' : '';
    });
/** The text of a block that was written as HTML. Its marks stay: "10<sup>6</sup>" is not 106. */
export function parseHtmlText(html: string): Token[] {
  const text = withoutTags(html, true).trim();
  return text ? parseInline(text) : [];
}

export const HREF = /\shref\s*=\s*["']?([^"'\s>]*)/i;
const OPENING = /^<([a-z]+)(?:\s[^>]*)?>$/i;

/** The element a tag opens and where its closing tag stands, if both are there. */
export function pairedElement(tokens: readonly Token[], at: number) {
  const name = OPENING.exec(tokens[at]?.raw ?? '')?.[1]?.toLowerCase() ?? '';
  if (!Object.hasOwn(ELEMENTS, name)) return null;
  const end = tokens.findIndex(
    (token, index) => index > at && token.type === 'html' && token.raw.toLowerCase() === `</${name}>`,
  );
  return end < 0 ? null : { element: ELEMENTS[name as keyof typeof ELEMENTS], end };
}

/** Deeper than anyone writes; what nests deeper is shown as it is typed. */
export const DEEPEST = 24;

export function drawInline(tokens: readonly Token[] = [], depth = 0): ReactNode {
  const [only] = tokens;
  if (tokens.length === 1 && only?.type === 'text') return drawToken(only, 0, depth);
  const drawn: ReactNode[] = [];
  for (let at = 0; at < tokens.length; at += 1) {
    const token = tokens[at] as Token;
    const pair = token.type === 'html' ? pairedElement(tokens, at) : null;
    if (pair) {
      const { element: Element, end } = pair;
      const inner = drawInline(tokens.slice(at + 1, end), depth + 1);
      drawn.push(
        Element === 'a' ? (
          drawLink(decodeEntities(HREF.exec(token.raw)?.[1] ?? ''), inner, at)
        ) : (
          <Element key={at}>{inner}</Element>
        ),
      );
      at = end;
    } else {
      drawn.push(drawToken(token, at, depth));
    }
  }
  return drawn;
}

function drawToken(token: Tokens.Generic, key: number, depth: number): ReactNode {
  if (depth > DEEPEST) return token.raw;
  const inner = () => drawInline(token.tokens, depth + 1);
  switch (token.type) {
    case 'strong':
      return <strong key={key}>{inner()}</strong>;
    case 'em':
      return <em key={key}>{inner()}</em>;
    case 'del':
      return <del key={key}>{inner()}</del>;
    case 'codespan':
      return (
        <code key={key} className={styles.inlineCode}>
          {token['text']}
        </code>
      );
    case 'br':
      return <br key={key} />;
    case 'formula':
      return <Formula key={key} tex={token['text']} display={token['display']} />;
    case 'link':
      return drawLink(token['href'], sourceNumber(token['text']) ?? inner(), key, token['title']);
    case 'image':
      return <MarkdownImage key={key} src={token['href']} alt={token['text']} />;
    case 'html':
      return withoutTags(token.raw);
    case 'escape':
      return token['text'];
    case 'checkbox':
      return <input key={key} type="checkbox" checked={token['checked']} readOnly tabIndex={-1} />;
    default:
      return token.tokens ? (
        <Fragment key={key}>{inner()}</Fragment>
      ) : (
        withBreaks(decodeEntities(token['text'] ?? token.raw))
      );
  }
}

export const PICTURE = /^(?:https?:|data:image\/(?:png|jpeg|gif|webp);|blob:)/i;

function MarkdownImage({ src, alt }: { src: string; alt: string }) {
  if (!PICTURE.test(src)) return <>{alt}</>;
  return <img className={styles.image} src={src} alt={alt} loading="lazy" referrerPolicy="no-referrer" />;
}
