import { DOMParser, type Schema } from '@tiptap/pm/model';

const parsers = new WeakMap<Schema, DOMParser>();

/**
 * Parses the DOM that the `from-mail` steps prepared. Marks are recognized only by their elements, not by styles such as
 * `font-weight`, which belong to the formatting.
 */
export function parserOf(schema: Schema): DOMParser {
  const existing = parsers.get(schema);
  if (existing) return existing;
  const parser = new DOMParser(
    schema,
    DOMParser.fromSchema(schema).rules.filter((rule) => rule.tag !== undefined),
  );
  parsers.set(schema, parser);
  return parser;
}
