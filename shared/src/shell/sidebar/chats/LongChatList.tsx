import type { ReactNode } from 'react';
import { isDesktopHost } from '@/platform/platform';
import type { ChatListRow } from './chat-rows';
import { LongList } from './LongList';

const HEADER_HEIGHT = 32;

function heightOf(row: ChatListRow | undefined): number {
  if (row?.rowType !== 'conversation') return HEADER_HEIGHT;
  return isDesktopHost() || row.item.agent_id ? 58 : 42;
}

interface LongChatListProps {
  rows: readonly ChatListRow[];
  estimateHeight?: (row: ChatListRow | undefined) => number;
  renderRow: (row: ChatListRow) => ReactNode;
}

export default function LongChatList({ estimateHeight = heightOf, ...list }: LongChatListProps) {
  return <LongList estimateHeight={estimateHeight} {...list} />;
}
