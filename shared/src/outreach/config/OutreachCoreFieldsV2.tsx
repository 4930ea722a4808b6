import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { SignatureEditor } from '@/design/mail-html/signature';
import { showGlobalToast } from '@/design/theme';
import { resolveAccountPlaceholder } from '../accounts/account-options';
import { HighlightFlash } from '../parts/HighlightFlash';
import { OutreachAccountSelect } from '../accounts/OutreachAccountSelect';
import { ApprovalCards } from './core/ApprovalCards';
import { AvatarButton } from './core/AvatarButton';
import { Block } from './core/Block';
import styles from './core/core.module.css';
import { MailboxNotice } from './core/MailboxNotice';
import { useGeneration } from './core/use-generation';
import { WorkTime } from './core/WorkTime';
import type { OutreachCoreFieldsV2Props } from './props';

/** The texts that differ between the layouts. */
const TEXTS = {
  default: {
    nameHint: undefined,
    namePlaceholder: '例如：北美包装采购触达助手',
    mailbox: '触达邮箱（可选）',
    mailboxPlaceholder: '选择已授权邮箱（可选）',
    profile: { hint: '这是唯一必填核心项；系统会据此匹配潜客并个性化撰写出海开发信。' },
    profilePlaceholder:
      '描述你要触达哪一类目标客户，例如：北美及西欧食品烘焙连锁品牌，重点寻找采购总监、供应链或运营负责人，有环保/定制包装需求。',
    signature: {
      tag: '可选',
      hint: '留空时系统会基于已绑定邮箱/账号与企业档案自动生成基础签名，绝不编造电话号码。',
    },
    strategy: { label: '执行策略核心', tag: '审批模式与工作时间' },
    generateProfile: { label: '根据潜客生成画像', busyLabel: '正在提炼画像…' },
    generateSignature: { label: 'AI 生成签名', busyLabel: '生成中…' },
  },
  quickStartSplit: {
    nameHint: '默认自动命名',
    namePlaceholder: '例如：我的触达助手',
    mailbox: '触达邮箱',
    mailboxPlaceholder: '选择可用邮箱（选填）',
    profile: { tag: '必填', note: '即原配置「触达池画像」' },
    profilePlaceholder: '例如：欧美中高端食品及烘焙连锁品牌采购总监（Buyer），注重稳定交期与环保包装',
    signature: { tag: '选填', note: '支持富文本与图片 · 不填将由 AI 自动生成' },
    strategy: {
      label: '执行策略',
      tag: '审批 + 工作时间',
      note: '其余推送配置在下方「更多配置」中',
    },
    generateProfile: { label: 'AI 生成', busyLabel: '生成中…' },
    generateSignature: { label: 'AI 签名', busyLabel: '生成中…' },
  },
};

/** The main settings of an assistant: name, mailbox, target profile, signature, approval and working hours. */
export function OutreachCoreFieldsV2(props: OutreachCoreFieldsV2Props) {
  const { variant = 'default', readOnly = false, emailAccountId = null, emailOptions = [] } = props;
  const { lostEmailAccountId = null } = props;
  const { emailAccountLocked = false, emailError = false, nameError = false, signatureError = false } = props;
  const isSplit = variant === 'quickStartSplit';
  const texts = TEXTS[variant];
  const { isGeneratingProfile, isGeneratingSignature, generateProfile, generateSignature } =
    useGeneration(props);

  const name = (
    <div data-field="name">
      <GeneralFormField
        label="助手名称"
        required={!isSplit}
        readOnly={readOnly}
        hasError={nameError}
        errorText="请填写助手名称"
        helperText={texts.nameHint}
      >
        <GeneralTextInput
          value={props.name}
          onChangeText={props.onChangeName}
          placeholder={texts.namePlaceholder}
          readOnly={readOnly}
        />
      </GeneralFormField>
    </div>
  );
  const mailboxHint = emailAccountLocked
    ? '已绑定邮箱不可更改；如需换号请新建触达助手'
    : props.emailAccountRebindable && emailAccountId !== null
      ? '当前邮箱已失效，请换绑状态正常的邮箱'
      : '不绑定邮箱也可先生成并预览触达计划；实际发信前绑定即可';
  const mailbox = (
    <div data-field="schedule.email_account_id">
      <HighlightFlash nonce={props.emailHighlightNonce}>
        <GeneralFormField
          label={texts.mailbox}
          helperText={isSplit ? '选填 · 发信前必配' : mailboxHint}
          hasError={emailError}
        >
          <OutreachAccountSelect
            value={emailAccountId}
            options={emailOptions}
            onChange={props.onChangeEmailAccount}
            placeholder={resolveAccountPlaceholder(emailAccountId, emailOptions, texts.mailboxPlaceholder)}
            emptyLabel="暂无已授权邮箱"
            footerAction={{ label: '添加新邮箱账号', onPress: props.onOpenEmailAccounts }}
            locked={emailAccountLocked}
            readOnly={readOnly}
            hasError={emailError}
          />
        </GeneralFormField>
        {isSplit && !lostEmailAccountId ? null : (
          <MailboxNotice
            chosenId={emailAccountId ?? lostEmailAccountId}
            options={props.emailOptions}
            readOnly={readOnly}
            onOpenAccounts={props.onOpenEmailAccounts}
          />
        )}
      </HighlightFlash>
    </div>
  );

  return (
    // `data-undo-fills`: Ctrl+Z reverts a generated text.
    <div
      className={styles.fields}
      data-card={!isSplit || undefined}
      data-tight={props.compactHeader}
      data-undo-fills
    >
      {isSplit ? (
        <div className={styles.pair}>
          {name}
          {mailbox}
        </div>
      ) : (
        <>
          <div className={styles.identity}>
            <AvatarButton
              avatarUrl={props.avatarUrl}
              size={60}
              readOnly={readOnly}
              onChange={props.onChangeAvatar}
            />
            {name}
          </div>
          {mailbox}
        </>
      )}
      <Block
        field="prospect.target_profile_description"
        label="触达目标画像"
        required={!isSplit}
        readOnly={readOnly}
        {...texts.profile}
        aiAction={{ ...texts.generateProfile, isBusy: isGeneratingProfile, onPress: generateProfile }}
        error={props.profileError ? '请填写触达目标画像' : false}
      >
        <GeneralTextInput
          value={props.targetProfileDescription}
          onChangeText={props.onChangeTargetProfile}
          placeholder={texts.profilePlaceholder}
          accessibilityLabel="触达目标画像"
          hasError={props.profileError ?? false}
          readOnly={readOnly}
          multiline
          autoGrow
          minHeight={isSplit ? 72 : 92}
        />
      </Block>
      <Block
        field="email.signature"
        label="邮件签名"
        readOnly={readOnly}
        {...texts.signature}
        aiAction={{ ...texts.generateSignature, isBusy: isGeneratingSignature, onPress: generateSignature }}
      >
        <SignatureEditor
          value={props.signature}
          onChange={props.onChangeSignature}
          onPickImage={props.onPickSignatureImage}
          onWarning={(text) => showGlobalToast(text, 'warning')}
          hasError={signatureError}
          readOnly={readOnly}
        />
      </Block>
      <Block {...texts.strategy}>
        <ApprovalCards
          mode={props.executionMode}
          readOnly={readOnly}
          onChange={props.onChangeExecutionMode}
        />
        <WorkTime {...props} />
      </Block>
    </div>
  );
}
