import type { GalleryEntry } from '../gallery-entry';
import {
  Paperclip,
  RightTopCircle,
  SearchMagnifyingGlass,
  SparkleGradient,
  UserAdd,
  UsersRotate,
  UserStar,
} from '.';

const pair = (Icon: (props: { size?: number }) => React.ReactNode, size: number) => (
  <div style={{ display: 'flex', gap: 24, alignItems: 'end' }}>
    <Icon size={size} />
    <Icon size={64} />
  </div>
);

export default {
  title: '自绘图标',
  states: {
    回形针: pair(Paperclip, 16),
    星标用户: pair(UserStar, 20),
    放大镜: pair(SearchMagnifyingGlass, 20),
    渐变星芒: pair(SparkleGradient, 16),
    添加用户: pair(({ size }) => <UserAdd size={size ?? 16} color="#0E9C8B" />, 16),
    装饰用户组: pair(({ size }) => <UsersRotate size={size ?? 50} opacity={0.6} />, 50),
    右上箭头: pair(RightTopCircle, 20),
  },
} satisfies GalleryEntry;
