import { X } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralTextInput } from '@/design/controls/field';
import { GeneralModal } from '@/design/controls/modal';
import { showGlobalErrorNotice } from '@/design/theme';
import {
  urgeOutreachChannel,
  type OutreachChannelRoadmapEntry,
  type OutreachChannelUrgeResult,
} from '../../../calls/channel-roadmap';
import { resolveChannelLabel } from '../../../model/channels';
import { DeveloperPicture } from './DeveloperPicture';
import styles from './urge.module.css';

const MAX_URGE_MESSAGE_LENGTH = 500;

/** The unsent message for each channel. */
const useUrgeDraft = defineDraft<string>('urge', (message) => message || null);

interface OutreachChannelUrgeModalProps {
  entry: OutreachChannelRoadmapEntry;
  onClose: () => void;
  onUrged: (result: OutreachChannelUrgeResult) => void;
}

/**
 * Shows the progress of an upcoming channel and lets the user urge the developers. Keeps the result, so each channel needs
 * its own `key`.
 */
export function OutreachChannelUrgeModal({ entry, onClose, onUrged }: OutreachChannelUrgeModalProps) {
  const [result, setResult] = useState<OutreachChannelUrgeResult | null>(null);
  const { value: message = '', save: setMessage, discard } = useUrgeDraft(entry.channel);
  const [isSending, setSending] = useState(false);
  const isUrged = !!result || entry.urged;
  const progress = Math.min((result ?? entry).progress_percent, 100);
  const label = resolveChannelLabel(entry.channel);
  const ownRank = result?.rank ? `你是第 ${result.rank} 名催促者` : '';
  const countText = isUrged ? ownRank : `已有 ${entry.urge_count} 人催过`;

  const urge = async (note: string) => {
    setSending(true);
    const response = await urgeOutreachChannel(entry.channel, note);
    setSending(false);
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '催促失败，请稍后重试' });
    discard();
    setResult(response.data);
    onUrged(response.data);
  };
  // Urging again returns the current progress for users who have urged before.
  const refresh = useEffectEvent(() => {
    if (entry.urged) void urge('');
  });
  useEffect(() => refresh(), []);

  return (
    <GeneralModal
      visible
      type="form"
      width={400}
      maxWidth="92%"
      showButton={false}
      accessibilityLabel={`${label} 渠道进度`}
      onClose={onClose}
      formContent={
        <div className={styles.urge} data-urged={isUrged || undefined}>
          <IconButton Icon={X} label="关闭弹窗" className={styles.close} onClick={onClose} />
          <DeveloperPicture isUrged={isUrged} />
          <h2>{isUrged ? '成功催促！' : '正在全力赶工中'}</h2>
          <p>{isUrged ? '开发小哥已收到，正在紧急加班中...' : `${label} 渠道即将上线`}</p>
          <div className={styles.progress}>
            <span>{isUrged ? '冲刺中！进度已提升' : '开发进度'}</span>
            <b>{progress}%</b>
            <div role="progressbar" aria-label="开发进度" aria-valuenow={progress} className={styles.track}>
              <i style={{ width: `${progress}%` }} />
              {isUrged ? (
                <span aria-hidden style={{ left: `${progress}%` }}>
                  🚀
                </span>
              ) : null}
            </div>
          </div>
          {isUrged ? (
            <Button tone="primary" onClick={onClose}>
              ☕️ 好的，辛苦了
            </Button>
          ) : (
            <>
              <GeneralTextInput
                value={message}
                placeholder="给开发小哥留言"
                accessibilityLabel="给开发小哥留言"
                maxLength={MAX_URGE_MESSAGE_LENGTH}
                editable={!isSending}
                onChangeText={setMessage}
              />
              <Button tone="primary" disabled={isSending} onClick={() => void urge(message)}>
                🚀 催一下开发小哥加速
              </Button>
            </>
          )}
          {countText ? <small>{countText}</small> : null}
        </div>
      }
    />
  );
}
