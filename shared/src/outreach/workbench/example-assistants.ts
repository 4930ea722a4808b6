import type { OutreachAssistant } from '../model/assistant';

const ALWAYS = { work_hours: '00:00-00:00', workdays: [0, 1, 2, 3, 4, 5, 6], timezone: 'Asia/Shanghai' };
const assistant = (id: number, name: string, schedule: object): OutreachAssistant => ({
  id,
  name,
  user_id: '1',
  prompt_slots: { schedule: { ...ALWAYS, ...schedule } },
});

/** One assistant per working state, for the gallery and tests. */
export const EXAMPLE_ASSISTANTS = {
  working: assistant(21, 'Luna', {}),
  paused: assistant(22, '欧洲灯具渠道', { enabled: false }),
  /** Works one minute per week, so it is practically always off duty. */
  resting: assistant(23, '负责北美户外照明渠道与经销商长期跟进的助手', {
    work_hours: '03:00-03:01',
    workdays: [1],
  }),
};
