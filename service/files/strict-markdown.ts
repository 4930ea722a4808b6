import { Lexer, Tokenizer, type Token } from 'marked';
import { HttpError } from '../core';

/** Settings between two "---" lines, with text directly below the first one. The converters accept them anywhere in the text. */
const SETTINGS = /(?<=^|\n\n)---\n(?=\S)([\s\S]*?)\n(?:---|\.\.\.) *(?:\n|$)/g;
const SETTING = /^(?:[\w-]+:(?: [^:]*)?$|[ \t-])/;

/** Headings, lists, quotes and tables start only after an empty line. */
const PARAGRAPH = /^([^\n]+(?:\n(?! {0,3}(?:`{3,}|~{3,}))[^\n]+)*)/;
const EMPHASIS = /^(\*{1,2})(?=[^\s*])([^*]*[^\s*])\1(?!\*)/;
const MATH = /^(\${1,2})(?=[^\s$])([^$]*[^\s$])\1(?!\d)/;

class StrictTokenizer extends Tokenizer {
  override emStrong(source: string, masked: string, before?: string) {
    const [raw, mark = ''] = EMPHASIS.exec(masked.slice(-source.length)) ?? [];
    if (!raw) return super.emStrong(source, masked, before);
    const text = source.slice(mark.length, raw.length - mark.length);
    const tokens = this.lexer.inlineTokens(text);
    return { type: mark === '*' ? 'em' : 'strong', raw: source.slice(0, raw.length), text, tokens } as const;
  }
}

const extensions = {
  inline: [
    (source: string) => {
      const [raw, , text] = MATH.exec(source) ?? [];
      return raw && { type: 'math', raw, text };
    },
  ],
  startInline: [(source: string) => source.indexOf('$')],
};

/** Parses markdown as strictly as the converters of the real service, so that text which they reject or omit is also missing here. */
export function readStrictly(markdown: string): Token[] {
  const text = markdown.replaceAll(SETTINGS, (_, settings: string) => {
    if (settings.split('\n').some((line) => !SETTING.test(line))) throw new HttpError(500, '文档转换失败');
    return '';
  });
  const lexer = new Lexer({ gfm: true, tokenizer: new StrictTokenizer(), extensions } as object);
  const { block, ...rules } = lexer.tokenizer.rules;
  lexer.tokenizer.rules = { ...rules, block: { ...block, paragraph: PARAGRAPH } };
  return lexer.lex(text);
}
