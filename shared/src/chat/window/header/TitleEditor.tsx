import { useRef, useState, type KeyboardEvent } from 'react';
import { isComposing } from '@/design/controls/input/composition';
import { useNavigationContext } from '@/navigation/navigation-context';
import styles from './header.module.css';

/** The chat's name; a press makes it a field. A name that the service refuses falls back to the former one. */
export function TitleEditor({ chatId, title }: { chatId: number; title: string }) {
  const rename = useNavigationContext((state) => state.renameConversation);
  const [draft, setDraft] = useState<string | null>(null);
  const [saving, setSaving] = useState<string | null>(null);
  const isDone = useRef(false);

  async function finish(name: string | null): Promise<void> {
    if (isDone.current) return;
    isDone.current = true;
    setDraft(null);
    const wanted = name?.trim();
    if (!wanted || wanted === title) return;
    setSaving(wanted);
    await rename(chatId, wanted);
    setSaving(null);
  }
  function pressKey(event: KeyboardEvent<HTMLInputElement>): void {
    if (isComposing(event)) return;
    if (event.key === 'Enter') void finish(draft);
    if (event.key === 'Escape') {
      event.stopPropagation();
      void finish(null);
    }
  }
  if (draft === null)
    return (
      <h1 className={styles.title}>
        <button
          type="button"
          title="重命名"
          onClick={() => {
            isDone.current = false;
            setDraft(title);
          }}
        >
          {saving ?? title}
        </button>
      </h1>
    );
  return (
    <input
      className={styles.field}
      aria-label="对话名称"
      value={draft}
      maxLength={100}
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked to write here
      autoFocus
      onFocus={(event) => event.target.select()}
      onChange={(event) => setDraft(event.target.value)}
      onKeyDown={pressKey}
      onBlur={() => void finish(draft)}
    />
  );
}
