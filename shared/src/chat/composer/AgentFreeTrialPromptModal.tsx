import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './free-trial.module.css';

interface Props {
  visible: boolean;
  onClose: () => void;
  onTryAgent: () => void;
}

/** Offers the agents to users with an expired membership while agents are free. */
export const AgentFreeTrialPromptModal = ({ visible, onClose, onTryAgent }: Props) => (
  <GeneralModal
    visible={visible}
    onClose={onClose}
    accessibilityLabel="获客任务体验邀请"
    glass
    width={400}
    maxWidth="92%"
    contentPadding={0}
    showButton={false}
    formContent={
      <div className={styles.prompt}>
        <h2>获客任务体验邀请</h2>
        <p>您的会员已过期，但在获客任务免费体验期间，可以继续使用获客功能。</p>
        <div>
          <GeneralPressable className={styles.later} onPress={onClose}>
            狠心拒绝
          </GeneralPressable>
          <GeneralPressable className={styles.try} hoverType="opacity" onPress={onTryAgent}>
            去体验
          </GeneralPressable>
        </div>
      </div>
    }
  />
);
