import { Fragment, type ReactNode } from 'react';
import type { Token, Tokens } from 'marked';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { decodeMarkdownEntities } from './entities';
import { Formula } from './Formula';
import { normalizeMarkdownContent } from './internal-file-link';
import { renderLink } from './links';
import styles from './markdown.module.css';
import { parseInline } from './parse';
import { sourceNumber } from './references';
import { isBlockTag, isKnownTag } from './tags';

/** HTML tags that are rendered. All others are removed, but not their text. */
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
const FORMATTING_TAG = new RegExp(`^</?(?:${Object.keys(ELEMENTS).join('|')})(?=[\\s>])`, 'i');
/**
 * Removes HTML tags and comments. Unknown tags such as "<客户名>" are text and stay. Unclosed elements do not hide the text
 * after them.
 */
export const stripTags = (html: string, keepsFormatting = false): string =>
  normalizeMarkdownContent(html)
    .replace(/<!--[\s\S]*?-->/g, '')
    .replace(/<(script|style)\b[\s\S]*?<\/\1\s*>/gi, '')
    .replace(/<[^<>]*>/g, (tag) => {
      if (!isKnownTag(tag) || (keepsFormatting && FORMATTING_TAG.test(tag))) return tag;
      return isBlockTag(tag) ? ' ' : '';
    });
/** Parses the text of an HTML block; keeps formatting, as "10<sup>6</sup>" must not become 106. */
export function parseHtmlText(html: string): Token[] {
  const text = stripTags(html, true).trim();
  return text ? parseInline(text) : [];
}

export const HREF = /\shref\s*=\s*["']?([^"'\s>]*)/i;
const OPENING = /^<([a-z]+)(?:\s[^>]*)?>$/i;

const elementEnds = new WeakMap<readonly Token[], Map<number, number>>();

/** The index of the next closing tag for each opening one. Reads the tokens once, as there may be thousands of unclosed tags. */
function findElementEnds(tokens: readonly Token[]): Map<number, number> {
  const ends = new Map<number, number>();
  const nextClosing = new Map<string, number>();
  for (let index = tokens.length - 1; index >= 0; index -= 1) {
    const { type, raw } = tokens[index] as Token;
    if (type !== 'html') continue;
    const tag = raw.toLowerCase();
    if (tag.startsWith('</')) nextClosing.set(tag, index);
    const end = nextClosing.get(`</${OPENING.exec(tag)?.[1]}>`);
    if (end !== undefined) ends.set(index, end);
  }
  return ends;
}

/** The element that a tag opens, and the index of its closing tag; null if there is none. */
export function findElementPair(tokens: readonly Token[], start: number) {
  const name = OPENING.exec(tokens[start]?.raw ?? '')?.[1]?.toLowerCase() ?? '';
  if (!Object.hasOwn(ELEMENTS, name)) return null;
  const ends = elementEnds.get(tokens) ?? findElementEnds(tokens);
  elementEnds.set(tokens, ends);
  const end = ends.get(start);
  return end === undefined ? null : { element: ELEMENTS[name as keyof typeof ELEMENTS], end };
}

/** Maximum nesting; deeper content is shown as its source. */
export const MAX_DEPTH = 24;

export function renderInlineTokens(tokens: readonly Token[] = [], depth = 0): ReactNode {
  const [only] = tokens;
  if (tokens.length === 1 && only?.type === 'text') return renderToken(only, 0, depth);
  const rendered: ReactNode[] = [];
  for (let index = 0; index < tokens.length; index += 1) {
    const token = tokens[index] as Token;
    const pair = token.type === 'html' ? findElementPair(tokens, index) : null;
    if (pair) {
      const { element: Element, end } = pair;
      const inner = renderInlineTokens(tokens.slice(index + 1, end), depth + 1);
      rendered.push(
        Element === 'a' ? (
          renderLink(decodeMarkdownEntities(HREF.exec(token.raw)?.[1] ?? ''), inner, index)
        ) : (
          <Element key={index}>{inner}</Element>
        ),
      );
      index = end;
    } else {
      rendered.push(renderToken(token, index, depth));
    }
  }
  return rendered;
}

function renderToken(token: Tokens.Generic, key: number, depth: number): ReactNode {
  if (depth > MAX_DEPTH) return token.raw;
  const inner = () => renderInlineTokens(token.tokens, depth + 1);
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
      return renderLink(token['href'], sourceNumber(token['text']) ?? inner(), key, token['title']);
    case 'image':
      return <MarkdownImage key={key} src={token['href']} alt={token['text']} />;
    case 'html':
      return stripTags(token.raw);
    case 'escape':
      return token['text'];
    case 'checkbox':
      return <input key={key} type="checkbox" checked={token['checked']} readOnly tabIndex={-1} />;
    default:
      return token.tokens ? (
        <Fragment key={key}>{inner()}</Fragment>
      ) : (
        withBreaks(decodeMarkdownEntities(token['text'] ?? token.raw))
      );
  }
}

export const IMAGE_ADDRESS = /^(?:https?:|data:image\/(?:png|jpeg|gif|webp);|blob:)/i;

function MarkdownImage({ src, alt }: { src: string; alt: string }) {
  if (!IMAGE_ADDRESS.test(src)) return <>{alt}</>;
  return <img className={styles.image} src={src} alt={alt} loading="lazy" referrerPolicy="no-referrer" />;
}
