import { useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { SUPPORT_WECHAT_QR_URI } from '@/core/web-address';
import { ControlGroup } from '@/design/controls/group';
import { GeneralInput } from '@/design/controls/input';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { showGlobalToast } from '@/design/theme';
import { submitResidentFeedback } from './api';
import styles from './feedback.module.css';

interface FeedbackPanelProps {
  visible: boolean;
  onClose: () => void;
  onOpenHelp?: () => void;
}

const TYPES = ['功能建议', '体验问题', '内容质量', '其他'] as const;
const MIN_DESCRIPTION = 5;
const FIELD = { backgroundColor: 'bg_1', borderColor: 'var(--c-border-1)', borderRadius: 8 } as const;
const THANKS =
  '已收到，感谢反馈。运营会查看这条反馈；优质反馈将获赠小鱼干（人工发放，长期有效）， 到账以站内信为准。';

interface FeedbackEntry {
  type: string;
  description: string;
  contact: string;
}
const EMPTY_ENTRY: FeedbackEntry = { type: TYPES[0], description: '', contact: '' };
const useEntryDraft = defineDraft<FeedbackEntry>('report', (report) =>
  report.description || report.contact ? report : null,
);

/** The dialog for suggestions and complaints. Keeps the text until it has been sent. */
export function FeedbackPanel({ visible, onClose, onOpenHelp }: FeedbackPanelProps) {
  const draft = useEntryDraft('');
  const { type, description, contact } = draft.value ?? EMPTY_ENTRY;
  const change = (fields: Partial<FeedbackEntry>) =>
    draft.save({ ...EMPTY_ENTRY, ...draft.read(), ...fields });
  const [isSending, setSending] = useState(false);
  const [isSent, setSent] = useState(false);
  // Shows the form again whenever the dialog opens.
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setSent(false);
  }

  const submit = async () => {
    if (isSending) return;
    const text = description.trim();
    if (text.length < MIN_DESCRIPTION) return showGlobalToast('请至少写 5 个字，方便我们定位问题', 'error');
    setSending(true);
    const { error } = await submitResidentFeedback({
      type,
      description: text,
      contact: contact.trim() || undefined,
    });
    setSending(false);
    if (error !== undefined) return showGlobalToast('提交失败，请稍后重试', 'error');
    setSent(true);
    // Keeps text that was typed while sending.
    const current = draft.read();
    change({
      ...(current?.description === description && { description: '' }),
      ...(current?.contact === contact && { contact: '' }),
    });
  };

  const form = (
    <div className={styles.form}>
      <ControlGroup role="radiogroup" label="反馈类型" className={styles.chips}>
        {TYPES.map((name) => (
          <GeneralPressable
            key={name}
            className={styles.chip}
            accessibilityRole="radio"
            webDomProps={{ 'aria-checked': name === type }}
            onPress={() => change({ type: name })}
          >
            {name}
          </GeneralPressable>
        ))}
      </ControlGroup>
      <GeneralInput
        value={description}
        onChangeText={(text) => change({ description: text })}
        multiline
        numberOfLines={5}
        maxLength={1000}
        fontSize={14}
        paddingVertical={12}
        {...FIELD}
        placeholder="请描述你遇到的问题或想要的功能（至少 5 个字）"
        accessibilityLabel="反馈内容"
      />
      <GeneralInput
        value={contact}
        onChangeText={(text) => change({ contact: text })}
        maxLength={120}
        fontSize={14}
        paddingVertical={10}
        {...FIELD}
        placeholder="联系方式（可选，微信 / 邮箱）"
        accessibilityLabel="联系方式"
      />
      <p className={styles.hint}>优质反馈会由运营人工赠送小鱼干；到账以站内信为准。</p>
      {onOpenHelp ? (
        <GeneralPressable
          className={styles.link}
          accessibilityRole="link"
          hoverType="opacity"
          onPress={onOpenHelp}
        >
          遇到问题？查看帮助文档 →
        </GeneralPressable>
      ) : null}
      {SUPPORT_WECHAT_QR_URI ? (
        <div className={styles.support}>
          <p>或联系客服</p>
          <img src={SUPPORT_WECHAT_QR_URI} alt="客服企业微信二维码" />
          <p className={styles.hint}>添加客服企业微信，获取帮助</p>
        </div>
      ) : null}
    </div>
  );

  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      title="意见反馈"
      width={520}
      formContent={
        isSent ? (
          <p className={styles.thanks} role="status">
            {THANKS}
          </p>
        ) : (
          form
        )
      }
      {...(isSent
        ? { singleButton: true, confirmText: '关闭', onConfirm: onClose }
        : {
            cancelText: '关闭',
            confirmText: isSending ? '提交中…' : '提交',
            confirmDisabled: isSending,
            onConfirm: submit,
          })}
    />
  );
}
