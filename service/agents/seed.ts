import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR } from '../core/clock';
import { part } from '../core/world';
import type { AgentRecord } from './records';

const WORK_DAYS = [1, 2, 3, 4, 5];

export const agents = part('agents', ({ ago }): AgentRecord[] => {
  const agent = (id: number, name: string, avatar_url: string, more: Partial<AgentRecord>): AgentRecord => ({
    id,
    user_id: ACCOUNTS.complete.user_id,
    agent_type: 'linkedin_outreach',
    name,
    avatar_url,
    description: '',
    prompt_slots: {
      schedule: { enabled: true, work_hours: '09:00-18:00', workdays: WORK_DAYS, timezone: 'Asia/Shanghai' },
    },
    schedule_enabled: true,
    schedule_cron: '0 9 * * 1-5',
    schedule_chat_id: null,
    has_pending_approval: false,
    can_change_email_account: true,
    created_at: ago(30 * DAY),
    updated_at: ago(2 * HOUR),
    ...more,
  });
  return [
    agent(7, '欧洲灯具买家', 'outreach_avatar_03', {
      agent_type: 'acquisition',
      description: '每天寻找欧洲的灯具进口商',
      prompt_slots: { icp: { countries: '德国,西班牙,波兰', purchased_products: 'LED 灯具' } },
      schedule_chat_id: 103,
    }),
    agent(21, 'Luna', 'outreach_avatar_01', {
      description: '跟进欧洲照明批发商',
      has_pending_approval: true,
    }),
    agent(22, 'Theo', 'outreach_avatar_07', { description: '北美户外渠道', schedule_enabled: false }),
    agent(23, 'Mara', 'outreach_avatar_09', { description: '法国与比荷卢的批发商' }),
    agent(31, 'Iris', 'outreach_avatar_05', {
      user_id: ACCOUNTS.admin.user_id,
      description: '意大利厨具进口商',
    }),
  ];
});
