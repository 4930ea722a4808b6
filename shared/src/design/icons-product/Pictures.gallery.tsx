import { getLocalImageSource } from '@/platform/local-image';
import type { GalleryEntry } from '../gallery-entry';
import { DEMO_OUTREACH_AVATAR_ID, OUTREACH_AVATAR_IDS } from '../values/agent-avatar';
import { AgentAvatar } from './AgentAvatar';
import { PointsCoin, UnlimitedCoin } from './coins';
import { ENTRY_GLYPHS, type EntryName } from './entry-glyphs';
import { EntryIcon } from './EntryIcon';
import styles from './gallery.module.css';
import { AlipayMark } from './AlipayMark';
import { WechatMark } from './WechatMark';

const Picture = ({ name, width, height = width }: { name: string; width: number; height?: number }) => (
  <img src={getLocalImageSource(name).uri} width={width} height={height} alt={name} />
);
const FILES = ['pdf', 'docx', 'xlsx', 'pptx', 'csv', 'rtf', 'html', 'md', 'txt', 'tendata'];
const CHARACTERS = [...OUTREACH_AVATAR_IDS, DEMO_OUTREACH_AVATAR_ID];
const ENTRIES = Object.keys(ENTRY_GLYPHS) as EntryName[];

const files = (size: number) =>
  FILES.map((name) => <Picture key={name} name={`file/${name}.png`} width={size} />);
const characters = (size: number) =>
  CHARACTERS.map((id) => <AgentAvatar key={id} avatarUrl={id} size={size} />);
const entries = (size: number, selected: boolean) =>
  ENTRIES.map((name) => (
    <span key={name} className={selected ? styles['selected'] : undefined}>
      <EntryIcon name={name} size={size} selected={selected} />
    </span>
  ));

export default {
  title: '图片与图标',
  wide: true,
  states: {
    吉祥物: <Picture name="vostrel/vostrel_220_3x.png" width={220} />,
    标志: (
      <div className={styles['row']}>
        <Picture name="vostrel/vostrel_logo_2x.png" width={48} />
        <Picture name="vostrel/vostrel_220_2x.png" width={48} />
        <Picture name="vostrel/vostrel_220_2x.png" width={32} />
        <span className={styles['disc']}>
          <Picture name="vostrel/vostrel_220_2x.png" width={48} />
        </span>
        <Picture name="navigation/title.png" width={59} height={25} />
        <Picture name="inbox/message_avatar.png" width={48} />
      </div>
    ),
    通知: <Picture name="navigation/notification_2_3x.png" width={480} height={226} />,
    小鱼干: (
      <div className={styles['row']}>
        {['', '_100', '_400'].map((amount) => (
          <Picture key={amount} name={`credit/free_points${amount}_3x.png`} width={56} />
        ))}
        {[48, 20, 16].flatMap((size) => [
          <PointsCoin key={`coin${size}`} size={size} />,
          <UnlimitedCoin key={`unlimited${size}`} size={size} />,
        ])}
        <AlipayMark size={48} />
        <AlipayMark size={24} />
        <WechatMark size={48} />
        <WechatMark size={24} />
      </div>
    ),
    文件类型: (
      <>
        <div className={styles['row']}>{files(48)}</div>
        <div className={styles['row']}>{files(24)}</div>
      </>
    ),
    触达助手: (
      <>
        <div className={styles['row']}>{characters(72)}</div>
        <div className={styles['row']}>{characters(40)}</div>
      </>
    ),
    '头像：首字与表情': (
      <div className={styles['row']}>
        <AgentAvatar name="lily" size={40} />
        <AgentAvatar name="小澜" size={40} />
        {['💰', '🚀', '🔍', '💼', '🦊'].map((emoji) => (
          <AgentAvatar key={emoji} avatarUrl={emoji} size={40} />
        ))}
      </div>
    ),
    入口图标: (
      <>
        <div className={styles['row']}>{entries(22, false)}</div>
        <div className={styles['row']}>{entries(22, true)}</div>
        <div className={styles['row']}>{entries(28, false)}</div>
        <div className={styles['row']}>{entries(28, true)}</div>
      </>
    ),
  },
} satisfies GalleryEntry;
