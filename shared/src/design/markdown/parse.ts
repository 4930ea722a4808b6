import { Lexer, type MarkedOptions, type Token } from 'marked';
import { CHINESE_RULES } from './emphasis-cjk';
import { formulaExtension, maskFormulas, MAY_HOLD_FORMULA } from './formula-syntax';

export type Links = Readonly<Record<string, { href: string | null; title: string | null | undefined }>>;
export const NO_LINKS: Links = Object.freeze(Object.create(null) as Links);

/** An asterisk between two numbers multiplies, as in "10*20*30 cm". */
const PRODUCT = /(?<=\d)\*(?=\d)/g;

const PLAIN: MarkedOptions = { gfm: true };

function options(text: string): MarkedOptions {
  const formulas = MAY_HOLD_FORMULA.test(text);
  const products = text.includes('*') && text.search(PRODUCT) >= 0;
  if (!formulas && !products) return { ...PLAIN };
  const mask = (masked: string) => (formulas ? maskFormulas(masked) : masked).replace(PRODUCT, '+');
  return {
    ...PLAIN,
    ...(formulas ? { extensions: formulaExtension } : {}),
    hooks: { emStrongMask: mask } as unknown as MarkedOptions['hooks'],
  };
}

let rules: Lexer['tokenizer']['rules'] | undefined;

function lexer(text: string, links: Links): Lexer {
  const made = new Lexer(options(text));
  const { tokenizer } = made;
  rules ??= { ...tokenizer.rules, inline: { ...tokenizer.rules.inline, ...CHINESE_RULES } };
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

/** One line that can be nothing but a paragraph: most of what is still being written. */
const SINGLE_PARAGRAPH = /^[^\s`~#*_+\-\d>$\\<|[=][^\n]*$/;

export const parseBlocks = (text: string, links: Links = NO_LINKS): Token[] =>
  SINGLE_PARAGRAPH.test(text)
    ? [{ type: 'paragraph', raw: text, text, tokens: parseInline(text.trimEnd(), links) }]
    : orAsText(text, () => lexer(text, links).lex(text));

const MARK = /[\\`*_~[<&$@\n]|:\/\/|www\./i;

export const parseInline = (text: string, links: Links = NO_LINKS): Token[] =>
  MARK.test(text)
    ? orAsText(text, () => lexer(text, links).inlineTokens(text))
    : [{ type: 'text', raw: text, text }];

const DEFINITION = /^ {0,3}\[[^\]]+\]:\s*\S/m;
/** The link addresses that a text defines by name for the whole document. */
export const readDefinitions = (text: string): Links => (DEFINITION.test(text) ? lexerLinks(text) : NO_LINKS);

function lexerLinks(text: string): Links {
  const made = lexer(text, NO_LINKS);
  orAsText(text, () => made.lex(text));
  return made.tokens.links as Links;
}

/** Whether a text may use an address defined elsewhere. */
export const mayRefer = (text: string): boolean => /\[[^\]]+\](?!\()/.test(text);
