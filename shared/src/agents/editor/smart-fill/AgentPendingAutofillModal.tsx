import { ChoiceDialog } from './ChoiceDialog';
import styles from './smart-fill.module.css';

interface Props {
  visible: boolean;
  /** Empty if the source was files or the knowledge base. */
  sourceUrl: string;
  onApply: () => void;
  onDiscard: () => void;
}

/** Shortens a long address in the middle to fit into three lines. */
const truncateMiddle = (text: string): string =>
  text.length > 120 ? `${text.slice(0, 70)}…${text.slice(-45)}` : text;

/** Offers the result of a smart fill that finished while the form was not visible. */
export function AgentPendingAutofillModal({ visible, sourceUrl, onApply, onDiscard }: Props) {
  const source = sourceUrl.trim();
  return (
    <ChoiceDialog
      visible={visible}
      title="检测到未应用的智能填写结果"
      main={{ label: '使用结果', run: onApply }}
      other={{ label: '不使用', run: onDiscard }}
      onClose={onDiscard}
    >
      <p>是否使用上一次智能填写的结果？{source ? '上次使用的链接或公司名：' : ''}</p>
      <p className={styles.source} title={source}>
        {truncateMiddle(source) || '通过上传文件完成'}
      </p>
    </ChoiceDialog>
  );
}
