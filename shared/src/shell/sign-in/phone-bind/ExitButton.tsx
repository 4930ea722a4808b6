import { NextStepButton } from '@/design/controls/step-button';

export const ExitButton = ({ onExit }: { onExit: () => void }) => (
  <NextStepButton
    text="退出登录"
    onPress={onExit}
    backgroundColor="var(--c-bg-1)"
    borderColor="var(--c-red-dark)"
    textColor="var(--c-red-dark)"
    borderRadius={12}
    paddingVertical={13}
    textSize={15}
  />
);
