import type { TokenizerExtensionFunction, Tokens } from 'marked';
import { CJK } from './emphasis-cjk';

interface FormulaToken extends Tokens.Generic {
  type: 'formula';
  text: string;
  display: boolean;
}

const DELIMITED = /^(?:\$\$([\s\S]+?)\$\$|\\\(([\s\S]+?)\\\)|\\\[([\s\S]+?)\\\])/;
const SINGLE = /^\$(?![\s$])((?:\\.|[^\\$\n])*?(?:\\.|[^\s\\$]))\$(?![\d$])/;
const CHINESE = new RegExp(`[${CJK}]`, 'u');
const TEXT_COMMAND = /\\(?:text|mbox|mathrm)\{[^}]*\}/g;

/** Whether text between dollar signs is about money, as in "$100 到 US$200", "10$-20$" and "US$/MT 或 US$/kg". */
const isMoney = (tex: string, before: string): boolean =>
  CHINESE.test(tex.replace(TEXT_COMMAND, '')) ||
  (/^\d/.test(tex) && /(?<![\\a-zA-Z])[a-zA-Z]{2,}/.test(tex)) ||
  (/[\dA-Z]$/.test(before) && /^[^\\^_a-zA-Z][^\\^_]*$/.test(tex));

/** Whether brackets are escaped text and no formula, as in text from web pages: "\\[编辑\\]", "\\[1\\]", "\\(含税\\)". */
export function isEscapedBracket(source: string): boolean {
  const [, bracket, text = ''] = /^\s*\\([[(])([\s\S]+)\\[\])]\s*$/.exec(source) ?? [];
  if (text.includes('](')) return true;
  if (!text || /[\\^_={}<>+*×÷]/.test(text)) return false;
  return CHINESE.test(text) || (bracket === '[' && /\d|\w{2}/.test(text));
}

/** Reads a formula at the start of the text; `before` is the preceding text. */
function readFormula(text: string, before: string): FormulaToken | undefined {
  const match = DELIMITED.exec(text);
  if (match) {
    const [raw, dollars, round, square] = match;
    const tex = (dollars ?? round ?? square ?? '').trim();
    if (!tex || isEscapedBracket(raw)) return undefined;
    return { type: 'formula', raw, text: tex, display: square !== undefined || /\n/.test(dollars ?? '') };
  }
  const [raw, tex = ''] = SINGLE.exec(text) ?? [];
  return raw && !isMoney(tex, before) ? { type: 'formula', raw, text: tex, display: false } : undefined;
}

const START = /\$|\\[([]/;
export const MAY_HOLD_FORMULA = START;

export const formulaExtension = {
  inline: [
    ((text, tokens) =>
      START.test(text.slice(0, 2))
        ? readFormula(text, tokens.at(-1)?.raw ?? '')
        : undefined) as TokenizerExtensionFunction,
  ],
  startInline: [(text: string) => text.search(START)],
  renderers: {},
  childTokens: {},
};

/** Replaces formulas by letters, so that the asterisk in $a*b$ is not parsed as emphasis. */
export function maskFormulas(text: string): string {
  let masked = '';
  let position = 0;
  for (let next = text.search(START); next >= 0;) {
    const length =
      readFormula(text.slice(position + next), text.charAt(position + next - 1))?.raw.length ?? 0;
    masked += text.slice(position, position + next) + 'a'.repeat(length);
    position += next + length;
    const rest = text.slice(position + (length ? 0 : 1)).search(START);
    if (!length) {
      masked += text[position] ?? '';
      position += 1;
    }
    next = rest;
  }
  return masked + text.slice(position);
}
