import type { GalleryEntry } from '@/design/gallery-entry';
import { opener } from '@/design/gallery-opener';
import { estimateBilling } from '../rules/billing';
import { BillingConfirmModal, type BillingConfirmModalProps } from './BillingConfirmModal';

const NAMES = ['Nordwind Leuchten GmbH', 'Casa Brillante S.L.', 'maple-hearth.example'];
const quota = {
  free_remaining: 2,
  free_total: 5,
  point_price: 10,
  expire_at: null,
  next_expire_at: null,
  is_enterprise: false,
};
const show = (text: string, props: Partial<BillingConfirmModalProps> = {}) =>
  opener(text, (visible, close) => (
    <BillingConfirmModal
      visible={visible}
      title="确认消耗"
      companyNames={NAMES}
      estimate={estimateBilling(3, quota)}
      queueLimit={20}
      queueUsed={4}
      submitting={false}
      onCancel={close}
      onConfirm={close}
      {...props}
    />
  ));

export default {
  title: '背调确认',
  states: {
    免费与小鱼干: show('三家公司'),
    队列不足: show('队列不足', { queueUsed: 18 }),
    企业账号: show('企业账号', { estimate: estimateBilling(3, { ...quota, is_enterprise: true }) }),
    疑似表头: show('疑似表头', { likelyHeadings: ['潜在客户 | 国家 | 联系人'] }),
    很多公司: show('八家公司', {
      title: '确认这批公司',
      companyNames: Array.from({ length: 8 }, (_, index) => `${NAMES[index % 3]} ${index + 1}`),
      estimate: estimateBilling(8, null),
      queueLimit: null,
    }),
    // Cannot be closed while submitting; needs a reload.
    提交中: show('提交中', { submitting: true }),
  },
} satisfies GalleryEntry;
