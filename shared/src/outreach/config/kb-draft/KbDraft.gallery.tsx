import { useState } from 'react';
import { AuthProvider } from '@/core/auth';
import { Button } from '@/design/controls/button';
import type { GalleryEntry } from '@/design/gallery-entry';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { buildBlankEmailDesignerStep } from '../../model/email-sequence';
import { Drawer } from '../example-form';
import { OutreachKbOptimizeOverlay } from './OutreachKbOptimizeOverlay';
import { OutreachKbPreviewModal } from './OutreachKbPreviewModal';
import { OutreachSmartFillBanner } from './OutreachSmartFillBanner';
import type { OutreachKbDraft, OutreachKbPreviewModalProps } from './props';

const current = mergeOutreachPromptSlots({
  prospect: { targeting: { mode: 'fixed', countries: ['fr'], contact_requirements: ['email_verified'] } },
});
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

const show = (data: OutreachKbDraft, more: Partial<OutreachKbPreviewModalProps> = {}) =>
  function Shown() {
    const [visible, setVisible] = useState(false);
    const close = () => setVisible(false);
    return (
      <AuthProvider>
        <Button onClick={() => setVisible(true)}>打开</Button>
        <OutreachKbPreviewModal
          visible={visible}
          data={data}
          currentSlots={current}
          agentName="北美LED照明客户触达助手"
          avatarUrl="outreach_avatar_01"
          onApply={close}
          onClose={close}
          onRetry={close}
          {...more}
        />
      </AuthProvider>
    );
  };
function Overlay() {
  const [visible, setVisible] = useState(false);
  return (
    <>
      <Button onClick={() => setVisible(true)}>开始等待</Button>
      <OutreachKbOptimizeOverlay visible={visible} onCancel={() => setVisible(false)} />
    </>
  );
}
const nothing = () => undefined;

export default {
  title: '触达助手：企业档案草稿',
  wide: true,
  states: {
    对比: show({ patch }),
    不完整: show({ patch: { email: { signature: '<p>新签名</p>' } } }, { truncated: true }),
    没有改动: show({ patch: {} }),
    等待: Overlay,
    邀请: (
      <Drawer width={860}>
        <OutreachSmartFillBanner variant="create" onPress={nothing} />
      </Drawer>
    ),
    '邀请，窄，生成中': (
      <Drawer width={400}>
        <OutreachSmartFillBanner loading onPress={nothing} />
      </Drawer>
    ),
  },
} satisfies GalleryEntry;
