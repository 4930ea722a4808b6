const EMAIL_STEP_ORDINALS = '一二三四五六七八九十';

const laterLabel = (at: number): string =>
  at < EMAIL_STEP_ORDINALS.length ? `第${EMAIL_STEP_ORDINALS[at]}封` : `第 ${at + 1} 封`;

/** The label of a mail in the sequence; the first has index 0. */
export const emailStepTabLabel = (at: number): string => (at === 0 ? '首封开发信' : laterLabel(at));
export const emailStepShortTabLabel = (at: number): string => (at === 0 ? '首封' : laterLabel(at));
