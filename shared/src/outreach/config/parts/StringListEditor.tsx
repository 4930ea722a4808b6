import { Paperclip, Plus, Trash2, X } from 'lucide-react';
import { useRef, type ClipboardEvent } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { useComposedText, useFieldAttributes } from '@/design/controls/input';
import type { OutreachEmailAttachment } from '../../model/email-step';
import styles from './parts.module.css';
import type { TypedText } from './use-typed-texts';

interface StringListEditorProps {
  values: readonly string[];
  placeholder: string;
  typed: TypedText;
  onChange: (values: string[]) => void;
  readOnly?: boolean;
  /** Shown for an empty read-only list. */
  emptyText?: string;
  attachments?: readonly Pick<OutreachEmailAttachment, 'id' | 'name'>[];
  onRemoveAttachment?: (id: string) => void;
}

/**
 * Edits a list of texts without duplicates. Texts are added with the button or by pasting several lines. Attachments are
 * listed below them and can only be removed.
 */
export function StringListEditor(props: StringListEditorProps) {
  const { values, placeholder, typed, onChange, readOnly = false, emptyText, attachments = [] } = props;
  const field = useFieldAttributes();
  const input = useRef<HTMLInputElement>(null);
  const composed = useComposedText(typed.text, typed.onChange);
  const add = () => {
    const text = typed.text.trim();
    typed.onChange('');
    input.current?.focus();
    if (text && !values.includes(text)) onChange([...values, text]);
  };
  /** Adds each pasted line as an item; the single-line field would join them. */
  const paste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData.getData('text/plain').split(/[\r\n]+/);
    const lines = new Set(pasted.map((line) => line.replace(/\s+/g, ' ').trim()).filter(Boolean));
    if (lines.size < 2) return;
    event.preventDefault();
    onChange([...values, ...[...lines].filter((line) => !values.includes(line))]);
  };
  if (readOnly && !values.length && !attachments.length)
    return emptyText ? <p className={styles.none}>{emptyText}</p> : null;
  return (
    <div className={styles.points}>
      {readOnly ? null : (
        <div className={styles.entry}>
          <input
            {...field}
            {...composed}
            ref={input}
            data-sw-ring="none"
            placeholder={placeholder}
            onPaste={paste}
          />
          <Button size="small" Icon={Plus} disabled={!composed.value.trim()} onClick={add}>
            添加
          </Button>
        </div>
      )}
      {values.length || attachments.length ? (
        <ul>
          {values.map((text, index) => (
            // The index is needed since older lists can contain duplicates; rows have no state.
            <li key={`${index} ${text}`}>
              <span>{text}</span>
              {readOnly ? null : (
                <IconButton
                  Icon={Trash2}
                  label={`删除「${text}」`}
                  className={styles.delete}
                  // Ignores the second click of a double click: it would hit the next text, which has moved up.
                  onClick={({ detail }) =>
                    detail > 1 ? undefined : onChange(values.filter((_, other) => other !== index))
                  }
                />
              )}
            </li>
          ))}
          {attachments.map(({ id, name }) => (
            <li key={id}>
              <Paperclip size={14} aria-hidden />
              <span className={styles.file} title={name}>
                {name}
              </span>
              {readOnly ? null : (
                <IconButton Icon={X} label={`移除${name}`} onClick={() => props.onRemoveAttachment?.(id)} />
              )}
            </li>
          ))}
        </ul>
      ) : null}
    </div>
  );
}
