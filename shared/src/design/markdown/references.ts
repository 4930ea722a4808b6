import type { Tokenizer } from 'marked';

type Rules = Tokenizer['rules'];

const NUMBER = String.raw`\[\^?\d{1,3}\]`;
/** A link definition must contain an address: "[注]: 不含运费" is plain text. */
const DEFINES_ADDRESS = String.raw`(?= {0,3}\[[^\]]+\]:\s*<?(?:(?:https?|mailto|tel):|(?:\.?\/)?[^\s/]+\/[^\s/]+\/[^\s/]+(?:\s|$)))`;

/** Adds a condition to the start of a rule. */
const withCondition = (condition: string, { source, flags }: RegExp) =>
  new RegExp(`^${condition}${source.slice(1)}`, flags);

/** Adapts the rules to numbered sources: "[1][2]" are two references, not one link with the label "1". */
export function withReferences({ block, inline, ...rules }: Rules): Rules {
  return {
    ...rules,
    block: { ...block, def: withCondition(DEFINES_ADDRESS, block.def) },
    inline: { ...inline, reflink: withCondition(`(?!${NUMBER}${NUMBER})`, inline.reflink) },
  };
}

/**
 * The number of a source in brackets, so that "共 12[1] 票" is not read as 121; null for labels that are not numbers.
 */
export function sourceNumber(label: string): string | null {
  const number = /^\^?(\d{1,3})$/.exec(label)?.[1];
  return number === undefined ? null : `[${number}]`;
}
