const AGENT_CONFIG_CARD_SUFFIX = ' · 任务配置';

const RUN_PROMPT = '按当前配置先找一批客户';

export const AGENT_CHAT_HINT = '你只需要回复「开工」我即刻按照你的要求执行一次完整的获客流程。';

/** Suggested messages in an agent's empty chat. The first is highlighted. */
export const AGENT_CHAT_SUGGESTED_REPLIES = [
  { text: '先按现在配置找一批', prompt: RUN_PROMPT },
  { text: '把目标市场改成…', prompt: '帮我把目标市场改为: ' },
  {
    text: '只找有联系人邮箱的',
    prompt: '帮我获取一批客户，只要有关键联系人邮箱的，暂时不做背调、不写开发信',
  },
] as const;

const DEFAULT_ROLE = '获客';
const resolveAgentRoleName = (name: string): string => (name.trim() || DEFAULT_ROLE).replace(/助手$/, '');

export const buildAgentConfigCardLabel = (name: string): string =>
  `${name.trim() || '获客任务'}${AGENT_CONFIG_CARD_SUFFIX}`;

export const buildAgentWelcomeGreeting = (name: string): string =>
  `Hi 我是负责${resolveAgentRoleName(name)}的助手，这是我的获客 SOP，如果你需要调整可以告诉我：`;

/** The message that starts a run. */
export const buildAgentRunMessage = (count?: number): string =>
  count ? `${RUN_PROMPT}（本次找 ${count} 家）` : RUN_PROMPT;
