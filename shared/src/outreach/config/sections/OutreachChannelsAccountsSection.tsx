import { UserRound } from 'lucide-react';
import { GeneralFormField } from '@/design/controls/field';
import { useOptionalProfileModal } from '@/navigation/profile-modal';
import { HighlightFlash } from '../../parts/HighlightFlash';
import { resolveAccountPlaceholder } from '../../accounts/account-options';
import { OutreachAccountSelect } from '../../accounts/OutreachAccountSelect';
import { ChannelChips } from './channels/ChannelChips';
import { OutreachChannelUrgeModal } from './channels/OutreachChannelUrgeModal';
import { useRoadmap } from './channels/use-roadmap';
import { HelpBox } from './HelpBox';
import { OutreachFormSection } from './OutreachFormSection';
import type { OutreachChannelsAccountsSectionProps } from './props';

const LOCKED_HINT = '已绑定账号不可更改；需换号请新建助手';

/** Selects an assistant's channels and sending accounts. */
export function OutreachChannelsAccountsSection(props: OutreachChannelsAccountsSectionProps) {
  const { selectedChannels, readOnly = false, hideAccountSelect: hidesMailbox = false } = props;
  const { linkedinAccountLocked = false, emailAccountLocked = false, emailAccountRebindable = false } = props;
  const { linkedinError = false, emailError = false } = props;
  const roadmap = useRoadmap();
  const profileModal = useOptionalProfileModal();
  const openAccounts = () => profileModal?.openProfileModal('outreachAccounts');
  return (
    <OutreachFormSection
      step={props.stepNumber ?? 1}
      title={hidesMailbox ? '渠道选择' : '渠道与账号'}
      description="配置触达渠道与对应账号，指定由哪些账号执行助手的自动化触达任务。"
      hasError={props.hasError ?? false}
    >
      <GeneralFormField
        label="触达渠道"
        required
        readOnly={readOnly}
        hasError={props.channelError ?? false}
        helperText="请至少选择一种触达渠道"
      >
        <ChannelChips
          selected={selectedChannels}
          readOnly={readOnly}
          onToggle={props.onToggleChannel}
          onUrge={(channel) => void roadmap.show(channel)}
        />
      </GeneralFormField>
      <HelpBox Icon={UserRound} title="账号管理" action="前往账号管理" onPress={openAccounts}>
        <p>添加的账号会保存在你的账号中。</p>
        <p>在左下角[头像]-[设置]-[触达账号配置]中管理托管邮箱账号。</p>
      </HelpBox>
      {selectedChannels.includes('linkedin') ? (
        <GeneralFormField
          label="LinkedIn 账号"
          required
          readOnly={readOnly}
          hasError={linkedinError}
          helperText={linkedinAccountLocked ? LOCKED_HINT : '请选择状态正常的 LinkedIn 账号'}
        >
          <OutreachAccountSelect
            value={props.linkedinAccountId}
            options={props.linkedinOptions}
            placeholder={resolveAccountPlaceholder(
              props.linkedinAccountId,
              props.linkedinOptions,
              '选择可用 LinkedIn 账号',
            )}
            locked={linkedinAccountLocked}
            readOnly={readOnly}
            hasError={linkedinError}
            onChange={props.onChangeLinkedinAccount}
          />
        </GeneralFormField>
      ) : null}
      {!hidesMailbox && selectedChannels.includes('email') ? (
        <HighlightFlash nonce={props.emailHighlightNonce}>
          <GeneralFormField
            label="邮箱账号"
            required
            readOnly={readOnly}
            hasError={emailError}
            helperText={
              emailAccountLocked
                ? LOCKED_HINT
                : emailAccountRebindable && props.emailAccountId !== null
                  ? '当前邮箱已失效，可更换邮箱'
                  : '请选择状态正常的邮箱账号'
            }
          >
            <OutreachAccountSelect
              value={props.emailAccountId}
              options={props.emailOptions}
              placeholder={resolveAccountPlaceholder(
                props.emailAccountId,
                props.emailOptions,
                '选择可用邮箱账号',
              )}
              locked={emailAccountLocked}
              readOnly={readOnly}
              hasError={emailError}
              emptyLabel="暂无可用邮箱，请先添加或授权"
              footerAction={{ label: '添加新邮箱账号', onPress: openAccounts }}
              onChange={props.onChangeEmailAccount}
            />
          </GeneralFormField>
        </HighlightFlash>
      ) : null}
      {roadmap.entry ? (
        <OutreachChannelUrgeModal
          key={roadmap.entry.channel}
          entry={roadmap.entry}
          onClose={roadmap.close}
          onUrged={roadmap.markUrged}
        />
      ) : null}
    </OutreachFormSection>
  );
}
