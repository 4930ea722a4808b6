import { isExternalAddress } from './external-address';

/** The clicked element, as reported by Electron. */
export type ContextMenuFacts = Pick<
  Electron.ContextMenuParams,
  'selectionText' | 'isEditable' | 'editFlags' | 'linkURL' | 'mediaType' | 'srcURL'
>;

export type ContextMenuAction =
  | 'copy'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'paste'
  | 'selectAll'
  | 'openLink'
  | 'copyLink'
  | 'copyImage'
  | 'saveImage';

type ContextMenuEntry = 'separator' | { label: string; action: ContextMenuAction; enabled: boolean };

const CONTEXT_MENU_IMAGE_SAVE_PROTOCOL = /^(https?|data):/i;

const entry = (label: string, action: ContextMenuAction, enabled = true) => ({ label, action, enabled });

/**
 * Copies only the address of a mail link, since mail programs do not accept "mailto:" in their recipient
 * field.
 */
export function linkToCopy(link: string): string {
  const [, recipient] = /^mailto:([^?]+)/i.exec(link) ?? [];
  try {
    return recipient ? decodeURIComponent(recipient) : link;
  } catch {
    return recipient ?? link;
  }
}

/** The entries of the context menu, in order. An empty list means no menu. */
export function contextMenuEntries(facts: ContextMenuFacts): ContextMenuEntry[] {
  const { editFlags: can } = facts;
  const isImage = facts.mediaType === 'image' && facts.srcURL !== '';
  const groups: ContextMenuEntry[][] = [
    facts.selectionText.trim() ? [entry('复制', 'copy')] : [],
    facts.isEditable
      ? [
          entry('撤销', 'undo', can.canUndo),
          entry('重做', 'redo', can.canRedo),
          'separator',
          entry('剪切', 'cut', can.canCut),
          entry('粘贴', 'paste', can.canPaste),
          entry('全选', 'selectAll', can.canSelectAll),
        ]
      : [],
    isExternalAddress(facts.linkURL.trim())
      ? [entry('在浏览器中打开链接', 'openLink'), entry('复制链接地址', 'copyLink')]
      : [],
    isImage
      ? [
          entry('复制图片', 'copyImage'),
          ...(CONTEXT_MENU_IMAGE_SAVE_PROTOCOL.test(facts.srcURL) ? [entry('图片另存为…', 'saveImage')] : []),
        ]
      : [],
  ];
  return groups
    .filter((group) => group.length)
    .flatMap((group, index) => (index ? ['separator' as const, ...group] : group));
}
