import { KbButton, KbNoticeStrip } from '../kit';

export interface Problem {
  text: string;
  retry?: (() => unknown) | undefined;
}

/** Reports a failure above the content that is still shown. */
export const ProblemStrip = ({ text, retry }: Problem) => (
  <KbNoticeStrip
    text={`出了点问题：${text}`}
    action={retry ? <KbButton label="重试" small onPress={retry} /> : null}
  />
);
