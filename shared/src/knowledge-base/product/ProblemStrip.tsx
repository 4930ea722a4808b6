import { KbButton, KbNoticeStrip } from '../kit';

export interface Problem {
  text: string;
  retry?: (() => unknown) | undefined;
}

/** Something above which it stands went wrong; what was there before stays. */
export const ProblemStrip = ({ text, retry }: Problem) => (
  <KbNoticeStrip
    text={`出了点问题：${text}`}
    action={retry ? <KbButton label="重试" small onPress={retry} /> : null}
  />
);
