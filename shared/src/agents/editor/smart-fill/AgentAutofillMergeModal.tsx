import type { SmartFillMode } from '../../model/smart-fill';
import { ChoiceDialog } from './ChoiceDialog';

interface Props {
  visible: boolean;
  onClose: () => void;
  onSelect: (mode: SmartFillMode) => void;
}

/** Asks before a smart fill whether it may overwrite the user's input. */
export const AgentAutofillMergeModal = ({ visible, onClose, onSelect }: Props) => (
  <ChoiceDialog
    visible={visible}
    title="检测到已有配置内容"
    main={{ label: '补全未填写字段', run: () => onSelect('fill_empty') }}
    other={{ label: '覆盖已填写字段', run: () => onSelect('replace') }}
    cancel="取消"
    onClose={onClose}
  >
    <p>请选择智能填写的处理方式</p>
  </ChoiceDialog>
);
