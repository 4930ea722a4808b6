import { InputRule, type AnyExtension } from '@tiptap/core';
import { StarterKit } from '@tiptap/starter-kit';

const STARTED_BY_TYPING = ['bulletList', 'orderedList', 'blockquote'];

/** Lists and quotes start with "1. ", "- " or "> ". Enter starts none, because a line can consist of "500." or "-". */
const ignoreEnter = (extension: AnyExtension): AnyExtension =>
  extension.extend({
    addInputRules() {
      const rules: InputRule[] = this.parent?.() ?? [];
      return rules.map(
        ({ find, undoable, handler }) =>
          new InputRule({
            find,
            undoable,
            handler: (typed) => (typed.match[0].endsWith('\n') ? null : handler(typed)),
          }),
      );
    },
  });

export const BasicBlocks = StarterKit.extend({
  addExtensions() {
    const extensions: AnyExtension[] = this.parent?.() ?? [];
    return extensions.map((extension) =>
      STARTED_BY_TYPING.includes(extension.name) ? ignoreEnter(extension) : extension,
    );
  },
});
