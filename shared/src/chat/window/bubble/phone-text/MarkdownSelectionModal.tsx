import { GeneralModal } from '@/design/controls/modal';
import { isNativeMobile } from '@/platform/platform';
import { markdownToPlainText } from '@/conversation/messages/plain-text';
import styles from './phone-text.module.css';

interface MarkdownSelectionModalProps {
  visible: boolean;
  content: string;
  onClose: () => void;
}

const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

const pageOf = (text: string): string => `<!doctype html>
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=3">
<style>
  body { min-height: 100vh; margin: 0; overflow-y: auto; font: 14px/1.6 system-ui, sans-serif }
  pre { min-height: 100vh; margin: 0; font: inherit; white-space: pre-wrap; overflow-wrap: anywhere }
</style>
<pre>${escapeHtml(text)}</pre>`;

/** Shows a text as a separate page, because phones can only select text there. */
export const MarkdownSelectionModal = ({ visible, content, onClose }: MarkdownSelectionModalProps) =>
  isNativeMobile() ? (
    <GeneralModal
      visible={visible}
      fromBottom
      animationType="slide"
      showButton={false}
      accessibilityLabel="选择文字"
      onClose={onClose}
      formContent={
        <iframe
          className={styles.page}
          title="选择文字"
          sandbox=""
          srcDoc={pageOf(markdownToPlainText(content))}
        />
      }
    />
  ) : null;
