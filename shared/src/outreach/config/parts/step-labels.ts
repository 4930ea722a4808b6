const EMAIL_STEP_ORDINALS = '一二三四五六七八九十';

const laterLabel = (index: number): string =>
  index < EMAIL_STEP_ORDINALS.length ? `第${EMAIL_STEP_ORDINALS[index]}封` : `第 ${index + 1} 封`;

/** The label of a mail in the sequence; the first has index 0. */
export const emailStepTabLabel = (index: number): string => (index === 0 ? '首封开发信' : laterLabel(index));
export const emailStepShortTabLabel = (index: number): string => (index === 0 ? '首封' : laterLabel(index));
