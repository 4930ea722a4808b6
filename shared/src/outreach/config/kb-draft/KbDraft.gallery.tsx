import { useState } from 'react';
import { AuthProvider } from '@/core/auth';
import { Button } from '@/design/controls/button';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { OutreachKbDraft } from '../../model/config-draft';
import { buildDefaultOutreachForm, mergeOutreachPromptSlots } from '../../model/default-form';
import { buildBlankEmailDesignerStep } from '../../model/email-sequence';
import { Drawer } from '../example-form';
import { OutreachKbOptimizeOverlay } from './OutreachKbOptimizeOverlay';
import { OutreachKbPreviewModal } from './OutreachKbPreviewModal';
import { OutreachSmartFillBanner } from './OutreachSmartFillBanner';

const form = {
  ...buildDefaultOutreachForm(),
  name: '北美LED照明客户触达助手',
  prompt_slots: mergeOutreachPromptSlots({
    prospect: { targeting: { mode: 'fixed', countries: ['fr'], contact_requirements: ['email_verified'] } },
  }),
};
const blank = buildBlankEmailDesignerStep(1);
const patch: OutreachKbDraft['patch'] = {
  prospect: {
    target_profile_description:
      '在德国、波兰、美国经营 LED 灯具的进口商和批发商，员工 11 到 200 人，近一年从中国进口过同类产品。',
    targeting: {
      mode: 'profile',
      countries: ['us', 'de'],
      company_types: ['批发商'],
      contact_requirements: ['email_verified', 'procurement'],
    },
  },
  email: {
    signature: '<p>林海<br>Sales Manager</p>',
    email_designer: {
      steps: [
        { ...blank, title: '用交期切入', content_points: ['点名客户的主营灯具', '说明 7 天出样'] },
        { ...blank, title: '给出案例', tone: 'friendly', content_points: ['波兰批发商的案例'] },
      ],
    },
  },
};

const show = (draft: OutreachKbDraft) =>
  function Shown() {
    const [isOpen, setOpen] = useState(false);
    const close = () => setOpen(false);
    return (
      <AuthProvider>
        <Button onClick={() => setOpen(true)}>打开</Button>
        {isOpen ? (
          <OutreachKbPreviewModal draft={draft} form={form} onApply={close} onClose={close} onRetry={close} />
        ) : null}
      </AuthProvider>
    );
  };
function Overlay() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>开始等待</Button>
      {isOpen ? <OutreachKbOptimizeOverlay onCancel={() => setOpen(false)} /> : null}
    </>
  );
}
const nothing = () => undefined;

export default {
  title: '触达助手：企业档案草稿',
  wide: true,
  states: {
    对比: show({ patch }),
    不完整: show({ patch: { email: { signature: '<p>新签名</p>' } }, truncated: true }),
    没有改动: show({ patch: {} }),
    等待: Overlay,
    邀请: (
      <Drawer width={860}>
        <OutreachSmartFillBanner variant="create" loading={false} onPress={nothing} />
      </Drawer>
    ),
    '邀请，窄，生成中': (
      <Drawer width={400}>
        <OutreachSmartFillBanner variant="optimize" loading onPress={nothing} />
      </Drawer>
    ),
  },
} satisfies GalleryEntry;
