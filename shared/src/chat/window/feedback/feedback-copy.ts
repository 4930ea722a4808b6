import type { FeedbackScene } from './feedback-scene';

/** The user's answer: whether the company profile has improved the result. */
export type KbQuality = 'up' | 'unknown' | 'down';
export const CHOICES: readonly KbQuality[] = ['up', 'unknown', 'down'];
export const CHOICE_LABEL: Record<KbQuality, string> = { up: '有提升', unknown: '不清楚', down: '没提升' };
export const SCENE_RATING: Record<KbQuality, number> = { up: 5, unknown: 3, down: 1 };
export const SCENE_TAG: Record<KbQuality, string> = {
  up: 'kb_quality_up',
  unknown: 'kb_quality_unknown',
  down: 'kb_quality_down',
};

interface SceneCopy {
  label: string;
  question: string;
  hint: Record<KbQuality, string>;
  placeholder: Record<KbQuality, string>;
}
const UNSURE = '哪里让你不确定？（选填）';
const WRONG = '哪里不准 / 没帮上忙？（选填）';

export const SCENE_COPY: Record<FeedbackScene, SceneCopy> = {
  chat_acquisition: {
    label: '获客',
    question: '建立企业档案后，这次的获客结果有变好吗？',
    hint: {
      up: '找客户更贴我们的产品和目标市场了',
      unknown: '暂时看不出明显差别',
      down: '客户还是不够相关',
    },
    placeholder: {
      up: '具体好在哪？（选填，例如：行业更准 / 客户画像更贴我们的产品）',
      unknown: UNSURE,
      down: WRONG,
    },
  },
  chat_outreach_email: {
    label: '开发信',
    question: '建立企业档案后，这封开发信更贴合客户了吗？',
    hint: {
      up: '信里能写出我们的产品优势和客户关注点',
      unknown: '和没有企业档案时差不多',
      down: '内容泛泛或信息不对',
    },
    placeholder: {
      up: '具体好在哪？（选填，例如：卖点更准 / 语气更像我们）',
      unknown: UNSURE,
      down: WRONG,
    },
  },
  background_check: {
    label: '背调',
    question: '建立企业档案后，这份背调更有针对性了吗？',
    hint: {
      up: '报告更能对上我们的业务和客户',
      unknown: '暂时看不出明显差别',
      down: '结论不相关或信息不准',
    },
    placeholder: {
      up: '具体好在哪？（选填，例如：风险点更相关 / 切入点更实用）',
      unknown: UNSURE,
      down: WRONG,
    },
  },
};
