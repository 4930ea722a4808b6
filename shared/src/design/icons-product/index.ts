export { AgentAvatar, type AgentAvatarProps } from './AgentAvatar';
export { AlipayMark } from './AlipayMark';
export { PointsCoin, UnlimitedCoin } from './coins';
export type { EntryName } from './entry-glyphs';
export { EntryIcon, type EntryIconProps } from './EntryIcon';
export { WechatMark } from './WechatMark';
