import type { Editor } from '@tiptap/core';
import { useEffect, useRef, useState, type ReactNode } from 'react';
import { DialogField, GeneralModal } from '@/design/controls/modal';
import { completeLink } from './complete-link';
import { RT_IMAGE_NODE_NAME } from './image-node';

/** Sets the link of the selection or of the whole existing link; removes it if the address is empty. */
function applyLink(editor: Editor, typed: string): void {
  const href = completeLink(typed);
  const chain = editor.chain().focus().extendMarkRange('link');
  if (!href) chain.unsetLink().run();
  else if (editor.state.selection.empty && !editor.isActive('link'))
    // Without selected text, the address becomes the text of the link.
    chain
      .insertContent({ type: 'text', text: typed.trim(), marks: [{ type: 'link', attrs: { href } }] })
      .run();
  else chain.setLink({ href }).run();
}

interface LinkRequest {
  mode: 'link' | 'image';
  text: string;
}

/** The dialog for links of text and images. */
export function useLinkDialog(editor: Editor | null): {
  dialog: ReactNode;
  editLink: () => void;
  askImageHref: (href: string) => Promise<string | undefined>;
} {
  const [request, setRequest] = useState<LinkRequest | null>(null);
  const pending = useRef<((href?: string) => void) | null>(null);
  const close = (href?: string) => {
    pending.current?.(href);
    pending.current = null;
    setRequest(null);
  };
  useEffect(() => () => pending.current?.(), []);

  const confirm = () => {
    if (!request) return;
    if (request.mode === 'image') return close(completeLink(request.text));
    close();
    if (editor) applyLink(editor, request.text);
  };
  const askImageHref = (text: string): Promise<string | undefined> => {
    pending.current?.();
    setRequest({ mode: 'image', text });
    return new Promise((resolve) => {
      pending.current = resolve;
    });
  };
  /** Images store their link in an attribute and do not support link marks. */
  const editImageLink = async (target: Editor) => {
    const href = await askImageHref(target.getAttributes(RT_IMAGE_NODE_NAME)['href'] as string);
    if (href !== undefined && !target.isDestroyed)
      target.commands.updateAttributes(RT_IMAGE_NODE_NAME, { href });
  };
  return {
    editLink: () => {
      if (editor?.isActive(RT_IMAGE_NODE_NAME)) return void editImageLink(editor);
      const href = editor?.getAttributes('link')['href'] as string | undefined;
      setRequest({ mode: 'link', text: href ?? '' });
    },
    askImageHref,
    dialog: (
      <GeneralModal
        visible={request !== null}
        onClose={() => close()}
        type="form"
        title={request?.mode === 'image' ? '图片链接' : '插入链接'}
        confirmText="确定"
        cancelText="取消"
        onConfirm={confirm}
        formContent={
          <DialogField
            label="链接地址"
            placeholder="https://www.example.com"
            value={request?.text ?? ''}
            onChangeText={(text) => setRequest((current) => current && { ...current, text })}
            onSubmit={confirm}
            keyboardType="url"
            // The only field of the dialog.
            // oxlint-disable-next-line jsx-a11y/no-autofocus
            autoFocus
          />
        }
      />
    ),
  };
}
