import type { Tokenizer } from 'marked';

type Rules = Tokenizer['rules'];

const NUMBER = String.raw`\[\^?\d{1,3}\]`;
/** Only an address can be defined by name: "[注]: 不含运费" is a sentence and stays one. */
const DEFINES_ADDRESS = String.raw`(?= {0,3}\[[^\]]+\]:\s*<?(?:(?:https?|mailto|tel):|(?:\.?\/)?[^\s/]+\/[^\s/]+\/[^\s/]+(?:\s|$)))`;

/** A rule that holds only where the text begins so. */
const where = (condition: string, { source, flags }: RegExp) =>
  new RegExp(`^${condition}${source.slice(1)}`, flags);

/** Sources of an answer, as assistants write them: "[1][2]" are two, not one that is called "1". */
export function withReferences({ block, inline, ...rules }: Rules): Rules {
  return {
    ...rules,
    block: { ...block, def: where(DEFINES_ADDRESS, block.def) },
    inline: { ...inline, reflink: where(`(?!${NUMBER}${NUMBER})`, inline.reflink) },
  };
}

/**
 * The number of a source. It keeps its brackets, or "共 12[1] 票" would read as 121. Nothing for links with a name, and
 * for labels that are no source.
 */
export function sourceNumber(label: string): string | null {
  const number = /^\^?(\d{1,3})$/.exec(label)?.[1];
  return number === undefined ? null : `[${number}]`;
}
