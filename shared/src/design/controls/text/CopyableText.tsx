import { Copy } from 'lucide-react';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { withSoftBreaks } from './soft-breaks';
import styles from './text.module.css';

/** Copies a text and shows the result as a toast. */
function useCopy(): (text: string) => Promise<void> {
  const toast = useToast();
  return async (text) => {
    if (await copyTextCrossPlatform(text)) toast.success('已复制');
    else toast.error('复制失败，请手动选择文字复制');
  };
}

/** An address or a number that is copied when pressed. */
export function CopyableText({ text }: { text: string }) {
  const copy = useCopy();
  return (
    <button type="button" className={styles.copyable} title="复制" onClick={() => void copy(text)}>
      <span>{withSoftBreaks(text)}</span>
      <Copy size={12} aria-hidden />
    </button>
  );
}
