import { Lexer, type MarkedOptions, type Token } from 'marked';
import { CHINESE_RULES } from './emphasis-cjk';
import { formulaExtension, maskFormulas, MAY_HOLD_FORMULA } from './formula-syntax';

export type Links = Readonly<Record<string, { href: string | null; title: string | null | undefined }>>;
export const NO_LINKS: Links = Object.freeze(Object.create(null) as Links);

/** An asterisk between two numbers multiplies, as in "10*20*30 cm". */
const PRODUCT = /(?<=\d)\*(?=\d)/g;

function options(text: string): MarkedOptions {
  const formulas = MAY_HOLD_FORMULA.test(text);
  const products = text.search(PRODUCT) >= 0;
  const mask = (masked: string) => (formulas ? maskFormulas(masked) : masked).replace(PRODUCT, '+');
  return {
    gfm: true,
    ...(formulas ? { extensions: formulaExtension } : {}),
    ...(formulas || products ? { hooks: { emStrongMask: mask } as unknown as MarkedOptions['hooks'] } : {}),
  };
}

function lexer(text: string, links: Links): Lexer {
  const made = new Lexer(options(text));
  const { rules } = made.tokenizer;
  made.tokenizer.rules = { ...rules, inline: { ...rules.inline, ...CHINESE_RULES } };
  Object.assign(made.tokens.links, links);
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

export const parseBlocks = (text: string, links: Links = NO_LINKS): Token[] =>
  orAsText(text, () => lexer(text, links).lex(text));

export const parseInline = (text: string, links: Links = NO_LINKS): Token[] =>
  orAsText(text, () => lexer(text, links).inlineTokens(text));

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
