import { Lexer, Tokenizer, type MarkedOptions, type Token } from 'marked';
import { CHINESE_RULES, hideAsterisks, OPENS_NOTHING } from './emphasis-cjk';
import { decodeEntities } from './entities';
import { formulaExtension, maskFormulas, MAY_HOLD_FORMULA } from './formula-syntax';
import { withReferences } from './references';

export type Links = Readonly<Record<string, { href: string | null; title: string | null | undefined }>>;
export const NO_LINKS: Links = Object.freeze(Object.create(null) as Links);

/** Addresses may hold character references: "?a=1&amp;b=2". */
function withAddress<Link extends { href?: string } | undefined>(link: Link): Link {
  if (link?.href?.includes('&')) link.href = decodeEntities(link.href);
  return link;
}

class ClientTokenizer extends Tokenizer {
  override emStrong(source: string, masked: string, before?: string) {
    // What is masked opens nothing either.
    if (masked.at(-source.length) === '+' || OPENS_NOTHING.test(source)) return undefined;
    return super.emStrong(source, masked, before);
  }
  override link(source: string) {
    return withAddress(super.link(source));
  }
  override url(source: string) {
    const link = withAddress(super.url(source));
    if (link?.text.includes('&')) {
      link.text = decodeEntities(link.text);
      link.tokens = [textToken(link.text)];
    }
    return link;
  }
  override autolink(source: string) {
    return withAddress(super.autolink(source));
  }
  override def(source: string) {
    return withAddress(super.def(source));
  }
}

function options(text: string): MarkedOptions {
  const formulas = MAY_HOLD_FORMULA.test(text);
  // The parser's own tokenizer is quicker.
  if (!formulas && !/[*&]/.test(text)) return { gfm: true };
  const mask = (masked: string) => hideAsterisks(formulas ? maskFormulas(masked) : masked);
  return {
    gfm: true,
    tokenizer: new ClientTokenizer(),
    ...(formulas ? { extensions: formulaExtension } : {}),
    hooks: { emStrongMask: mask } as unknown as MarkedOptions['hooks'],
  };
}

let rules: Lexer['tokenizer']['rules'] | undefined;

function lexer(text: string, links: Links): Lexer {
  const made = new Lexer(options(text));
  const { tokenizer } = made;
  rules ??= withReferences({
    ...tokenizer.rules,
    inline: { ...tokenizer.rules.inline, ...CHINESE_RULES },
  });
  tokenizer.rules = rules;
  if (links !== NO_LINKS) Object.assign(made.tokens.links, links);
  return made;
}

/** Text that the parser gives up on (thousands of nested quotes, say) is shown as it is. */
function orAsText(text: string, parse: () => Token[]): Token[] {
  try {
    return parse();
  } catch (error) {
    console.warn('Markdown could not be parsed:', error);
    return [{ type: 'text', raw: text, text }];
  }
}

const textToken = (text: string): Token => ({ type: 'text', raw: text, text });

/** Anything that could be more than text, bold text, code or a link. */
const RARE_MARK = /[\\_~[<&$\n]|@[\w-]+\.\w|:\/\/|www\./i;
/** Bold text, code and links that no rule could read otherwise: a letter stands at both ends. */
const PLAIN_MARK =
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

/** Any sign that a mark, an address or a tag needs. Cells and short sentences mostly hold none. */
const ANY_SIGN = /[\\_~[<&$\n*`@:.]/;

/** Most text holds no other marks. Reading them here keeps the parser out of nearly every frame. */
function readPlainMarks(text: string): Token[] | null {
  if (!ANY_SIGN.test(text)) return [textToken(text)];
  if (ADDRESS.test(text)) return [linkToken(text, text, `mailto:${text}`)];
  if (!/[*`[]/.test(text)) return RARE_MARK.test(text) ? null : [textToken(text)];
  const tokens: Token[] = [];
  let at = 0;
  const addText = (end: number): boolean => {
    const between = text.slice(at, end);
    if (between) tokens.push(textToken(between));
    return !between.includes('*') && !between.includes('`') && !RARE_MARK.test(between);
  };
  PLAIN_MARK.lastIndex = 0;
  for (let match = PLAIN_MARK.exec(text); match; match = PLAIN_MARK.exec(text)) {
    const [raw, bold, code, label, href] = match;
    if (!addText(match.index) || RARE_MARK.test(bold ?? code ?? '')) return null;
    tokens.push(
      label !== undefined && href !== undefined
        ? linkToken(raw, label, href)
        : bold === undefined
          ? { type: 'codespan', raw, text: code ?? '' }
          : { type: 'strong', raw, text: bold, tokens: [textToken(bold)] },
    );
    at = match.index + raw.length;
  }
  return addText(text.length) ? tokens : null;
}

/** Documents have blanks in their address ("…/Annual Report.pdf"), which would end it there. */
const withWholeAddresses = (text: string): string =>
  text.includes('](http')
    ? text.replaceAll(/(?<=\]\()https?:\/\/[^\s()<>"']+(?: +[^\s()<>"']+)+(?=\))/g, (address) =>
        address.replaceAll(' ', '%20'),
      )
    : text;

export const parseInline = (text: string, links: Links = NO_LINKS): Token[] =>
  readPlainMarks(text) ?? orAsText(text, () => lexer(text, links).inlineTokens(withWholeAddresses(text)));

/** One line that can be nothing but a paragraph. */
const PARAGRAPH = /^(?:[^\s`~#*_+\-\d>$\\<|[=]|\*\*[^\s*]|\d(?!\d*[.)]))[^\n]*$/;
const HEADING = /^(#{1,6})(?: +([^#\n]*))?$/;

export function parseBlocks(text: string, links: Links = NO_LINKS): Token[] {
  if (!text) return [];
  if (PARAGRAPH.test(text))
    return [{ type: 'paragraph', raw: text, text, tokens: parseInline(text.trimEnd(), links) }];
  const quoted = text.startsWith('> ') ? text.slice(2) : '';
  if (PARAGRAPH.test(quoted))
    return [{ type: 'blockquote', raw: text, text: quoted, tokens: parseBlocks(quoted, links) }];
  const [, signs, title = ''] = HEADING.exec(text) ?? [];
  if (signs)
    return [
      {
        type: 'heading',
        raw: text,
        depth: signs.length,
        text: title,
        tokens: title.trim() ? parseInline(title.trim(), links) : [],
      },
    ];
  return orAsText(text, () => lexer(text, links).lex(withWholeAddresses(text)));
}

/** The items of a list when each is one line of text; else nothing, and the parser has to look. */
const ITEM = /^(?:[-*+]|\d{1,9}[.)]) ([^\s`~#*_+\-\d>$\\<|[=].*|\*\*[^\s*].*)$/;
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
/** The link addresses that a text defines by name for the whole document. */
export function readDefinitions(text: string): Links {
  if (!text.includes(']:') || !DEFINITION.test(text)) return NO_LINKS;
  const made = lexer(text, NO_LINKS);
  orAsText(text, () => made.lex(text));
  return made.tokens.links as Links;
}

/** Whether a text may use an address defined elsewhere. */
export const mayRefer = (text: string): boolean => /\[[^\]]+\](?!\()/.test(text);
