/*
 * Renders just the PendingPart titled 整理记录 and leaves its props unread.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { BuildsViewProps } from '../slots';

export const BuildsView = (_: BuildsViewProps) => <PendingPart title="整理记录" />;
