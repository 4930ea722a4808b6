import type { GalleryEntry } from '@/design/gallery-entry';
import type { ChatInterrupt, InterruptResumeValue } from '@/conversation/types';
import { MessageSelections, type MessageSelectionsProps } from './MessageSelections';

const CHOICE: ChatInterrupt = {
  approval_scope: 'ask_user_question',
  message: '先从哪个市场开始？',
  options: [
    { label: '德国', value: 'de', tags: { country: '德国', trade_count: '1,204' } },
    { label: '法国（含深度筛选）', value: 'fr', credit: 20 },
  ],
  allow_text_input: true,
  allow_reject: true,
  allow_remember_today: true,
};
const CHECK: ChatInterrupt = {
  approval_scope: 'paid_tools_batch',
  approval_id: 'a',
  charge_details: [{ label: 'company_background_check', max_points: 10 }],
  free_remaining: 0,
  allow_remember_today: true,
  options: [
    { label: '继续背调', value: 0, credit: 10 },
    { label: '暂不需要', value: 1, credit: 0 },
  ],
};
const BATCH: ChatInterrupt = {
  approval_scope: 'ask_user_question',
  questions: [
    {
      id: 1,
      question: '先从哪个市场开始？',
      options: [{ label: '德国', description: '进口量大，重视认证' }, { label: '法国' }],
    },
    {
      id: 2,
      question: '希望找到哪些类型的客户？',
      multi_select: true,
      options: [{ label: '批发商' }, { label: '连锁零售' }, { label: '工程公司' }],
    },
  ],
};
const answered = (
  payload: ChatInterrupt,
  type: InterruptResumeValue['type'],
  value: string | null,
): ChatInterrupt => ({
  ...payload,
  resume_value: { type, value, approval_id: null, remember_today: false, resume_at: '' },
});
const ANSWERS = JSON.stringify({
  answers: [
    { id: 1, selected: ['德国'] },
    { id: 2, selected: ['批发商', '工程公司'], custom: '设计师' },
  ],
});

let lastMessageId = 0;
const card = (payload: ChatInterrupt, variant: MessageSelectionsProps['variant'] = 'default') => (
  <MessageSelections
    chat_id={1}
    message_id={(lastMessageId += 1)}
    index={0}
    payload={payload}
    variant={variant}
    setMessages={() => {}}
  />
);

export default {
  title: '提问与确认',
  wide: true,
  states: {
    '输入框上方：费用确认': card(CHECK, 'composer'),
    '输入框上方：提问': card(CHOICE, 'composer'),
    '输入框上方：多个问题': card(BATCH, 'composer'),
    消息内: card(CHOICE),
    已不能回答: card(CHOICE, 'disabled'),
    已选择: card(answered(CHOICE, 'selection', 'de')),
    // The button for other options rejects the present ones.
    已换一批: card(answered(CHOICE, 'reject', null)),
    多个问题已回答: card(answered(BATCH, 'ask_user_batch', ANSWERS)),
    多个问题已不能回答: card(BATCH, 'disabled'),
  },
} satisfies GalleryEntry;
