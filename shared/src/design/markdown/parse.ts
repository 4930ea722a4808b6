import { Lexer, Tokenizer, type MarkedOptions, type Token } from 'marked';
import { CHINESE_RULES, hideAsterisks, NO_EMPHASIS_START } from './emphasis-cjk';
import { decodeMarkdownEntities } from './entities';
import { formulaExtension, maskFormulas, MAY_HOLD_FORMULA } from './formula-syntax';
import { withReferences } from './references';

export type Links = Readonly<Record<string, { href: string | null; title: string | null | undefined }>>;
export const NO_LINKS: Links = Object.freeze(Object.create(null) as Links);

/** Decodes character references in the address of a link: "?a=1&amp;b=2". */
function decodeHref<Link extends { href?: string } | undefined>(link: Link): Link {
  if (link?.href?.includes('&')) link.href = decodeMarkdownEntities(link.href);
  return link;
}

class ClientTokenizer extends Tokenizer {
  override emStrong(source: string, masked: string, before?: string) {
    // "+" is an asterisk that was masked by `hideAsterisks`.
    if (masked.at(-source.length) === '+' || NO_EMPHASIS_START.test(source)) return undefined;
    return super.emStrong(source, masked, before);
  }
  override link(source: string) {
    return decodeHref(super.link(source));
  }
  override url(source: string) {
    const link = decodeHref(super.url(source));
    if (link?.text.includes('&')) {
      link.text = decodeMarkdownEntities(link.text);
      link.tokens = [textToken(link.text)];
    }
    return link;
  }
  override autolink(source: string) {
    return decodeHref(super.autolink(source));
  }
  override def(source: string) {
    return decodeHref(super.def(source));
  }
}

function getOptions(text: string): MarkedOptions {
  const hasFormulas = MAY_HOLD_FORMULA.test(text);
  // The default tokenizer is faster.
  if (!hasFormulas && !/[*&]/.test(text)) return { gfm: true };
  const mask = (masked: string) => hideAsterisks(hasFormulas ? maskFormulas(masked) : masked);
  return {
    gfm: true,
    tokenizer: new ClientTokenizer(),
    ...(hasFormulas ? { extensions: formulaExtension } : {}),
    hooks: { emStrongMask: mask } as unknown as MarkedOptions['hooks'],
  };
}

let rules: Lexer['tokenizer']['rules'] | undefined;

function createLexer(text: string, links: Links): Lexer {
  const lexer = new Lexer(getOptions(text));
  const { tokenizer } = lexer;
  rules ??= withReferences({
    ...tokenizer.rules,
    inline: { ...tokenizer.rules.inline, ...CHINESE_RULES },
  });
  tokenizer.rules = rules;
  if (links !== NO_LINKS) Object.assign(lexer.tokens.links, links);
  return lexer;
}

/** Falls back to plain text if the parser fails, for example on thousands of nested quotes. */
function parseSafely(text: string, parse: () => Token[]): Token[] {
  try {
    return parse();
  } catch (error) {
    console.warn('Markdown could not be parsed:', error);
    return [{ type: 'text', raw: text, text }];
  }
}

const textToken = (text: string): Token => ({ type: 'text', raw: text, text });

/** Characters that may be other syntax than bold text, code or a link. */
const OTHER_SYNTAX = /[\\_~[<&$\n]|@[\w-]+\.\w|:\/\/|www\./i;
/** Unambiguous bold text, code and links: their content starts and ends with a letter. */
const SIMPLE_SYNTAX =
  /(?<!\*)\*\*([^\s!-/:-@[-`{-~、，。；：！？）】》](?:[^*`[]*[^\s!-/:-@[-`{-~])?)\*\*|(?<!`)`([^\s`](?:[^`]*[^\s`])?)`(?!`)|(?<!!)\[([^\s!-/:-@[-`{-~](?:[^\n!-/:-@[-`{-~]*[^\s!-/:-@[-`{-~])?)\]\(((?:https?:\/\/)?\w[\w./-]*\w)\)/g;
const ADDRESS = /^[a-z\d][a-z\d.]*@[a-z\d]+(?:\.[a-z\d]+)+$/i;

const linkToken = (raw: string, text: string, href: string): Token => ({
  type: 'link',
  raw,
  href,
  title: null,
  text,
  tokens: [textToken(text)],
});

/** Characters required by any syntax, address or tag; most cells and short sentences contain none. */
const ANY_SYNTAX = /[\\_~[<&$\n*`@:.]/;

/** Parses text with only simple syntax, which is much faster than the full parser; null for other text. */
function parseSimpleText(text: string): Token[] | null {
  if (!ANY_SYNTAX.test(text)) return [textToken(text)];
  if (ADDRESS.test(text)) return [linkToken(text, text, `mailto:${text}`)];
  if (!/[*`[]/.test(text)) return OTHER_SYNTAX.test(text) ? null : [textToken(text)];
  const tokens: Token[] = [];
  let position = 0;
  const addText = (end: number): boolean => {
    const between = text.slice(position, end);
    if (between) tokens.push(textToken(between));
    return !between.includes('*') && !between.includes('`') && !OTHER_SYNTAX.test(between);
  };
  SIMPLE_SYNTAX.lastIndex = 0;
  for (let match = SIMPLE_SYNTAX.exec(text); match; match = SIMPLE_SYNTAX.exec(text)) {
    const [raw, bold, code, label, href] = match;
    if (!addText(match.index) || OTHER_SYNTAX.test(bold ?? code ?? '')) return null;
    tokens.push(
      label !== undefined && href !== undefined
        ? linkToken(raw, label, href)
        : bold === undefined
          ? { type: 'codespan', raw, text: code ?? '' }
          : { type: 'strong', raw, text: bold, tokens: [textToken(bold)] },
    );
    position = match.index + raw.length;
  }
  return addText(text.length) ? tokens : null;
}

/** Escapes spaces in link addresses ("…/Annual Report.pdf"), which would end them. */
const escapeSpacesInLinks = (text: string): string =>
  text.includes('](http')
    ? text.replaceAll(/(?<=\]\()https?:\/\/[^\s()<>"']+(?: +[^\s()<>"']+)+(?=\))/g, (address) =>
        address.replaceAll(' ', '%20'),
      )
    : text;

export const parseInline = (text: string, links: Links = NO_LINKS): Token[] =>
  parseSimpleText(text) ??
  parseSafely(text, () => createLexer(text, links).inlineTokens(escapeSpacesInLinks(text)));

/** A single line that is certainly a paragraph. */
const PARAGRAPH = /^(?:[^\s`~#*_+\-\d>$\\<|[=]|\*\*[^\s*]|\d(?!\d*[.)]))[^\n]*$/;
const HEADING = /^(#{1,6})(?: +([^#\n]*))?$/;

export function parseBlocks(text: string, links: Links = NO_LINKS): Token[] {
  if (!text) return [];
  if (PARAGRAPH.test(text))
    return [{ type: 'paragraph', raw: text, text, tokens: parseInline(text.trimEnd(), links) }];
  const quoted = text.startsWith('> ') ? text.slice(2) : '';
  if (PARAGRAPH.test(quoted))
    return [{ type: 'blockquote', raw: text, text: quoted, tokens: parseBlocks(quoted, links) }];
  const [, marker, title = ''] = HEADING.exec(text) ?? [];
  if (marker)
    return [
      {
        type: 'heading',
        raw: text,
        depth: marker.length,
        text: title,
        tokens: title.trim() ? parseInline(title.trim(), links) : [],
      },
    ];
  return parseSafely(text, () => createLexer(text, links).lex(escapeSpacesInLinks(text)));
}

const ITEM = /^(?:[-*+]|\d{1,9}[.)]) ([^\s`~#*_+\-\d>$\\<|[=].*|\*\*[^\s*].*)$/;
/** Parses a list whose items are single lines of text; null for other lists, which need the full parser. */
export function parsePlainItems(text: string, links: Links): Token[][] | null {
  const items: Token[][] = [];
  for (const line of text.trimEnd().split('\n')) {
    const content = ITEM.exec(line)?.[1];
    if (content === undefined) return null;
    items.push(parseInline(content.trimEnd(), links));
  }
  return items;
}

const DEFINITION = /^ {0,3}\[[^\]]+\]:\s*\S/m;
/** The link definitions in a text ("[name]: address"), which apply to the whole document. */
export function readDefinitions(text: string): Links {
  if (!text.includes(']:') || !DEFINITION.test(text)) return NO_LINKS;
  const lexer = createLexer(text, NO_LINKS);
  parseSafely(text, () => lexer.lex(text));
  return lexer.tokens.links as Links;
}

/** Whether a text may use link definitions from elsewhere. */
export const mayContainReferences = (text: string): boolean => /\[[^\]]+\](?!\()/.test(text);
