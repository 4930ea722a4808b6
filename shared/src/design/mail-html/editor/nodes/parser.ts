import { DOMParser, type Schema } from '@tiptap/pm/model';

const parsers = new WeakMap<Schema, DOMParser>();

/** Reads what the steps have put into the engine's terms: there, formats are elements, and styles only looks. */
export function parserOf(schema: Schema): DOMParser {
  const known = parsers.get(schema);
  if (known) return known;
  const parser = new DOMParser(
    schema,
    DOMParser.fromSchema(schema).rules.filter((rule) => rule.tag !== undefined),
  );
  parsers.set(schema, parser);
  return parser;
}
