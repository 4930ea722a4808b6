import type { KbTaskStage } from '@/knowledge-base/api/records';
import { ACCOUNTS } from '../../account/seed';
import { defineData, MINUTE, SECOND } from '../../core';
import type { KbRevisionKind, KbUploadedFile } from '../records';

/** A build in progress. Only facts are stored; the stage is computed from the clock. */
export interface KbBuild {
  taskId: string;
  user_id: string;
  kind: KbRevisionKind & ('build' | 'rebuild' | 'supplement' | 'upload');
  started_at: number;
  /** Factor on the usual duration. */
  slowness: number;
  sites: { url: string; allocated: number; reason?: string }[];
  files: KbUploadedFile[];
  /** The new web site, when the knowledge base moves to another one. */
  target?: string;
  /** Number of steps already done. */
  steps: number;
}
/** A build that reads a slow web site for half an hour, so that its progress can be seen. */
export const LONG_BUILD = 'kb-task-long';
export const kbBuilds = defineData('kb-builds', ({ ago }): KbBuild[] => [
  {
    taskId: LONG_BUILD,
    user_id: ACCOUNTS.invited.user_id,
    kind: 'build',
    started_at: Date.parse(ago(15 * MINUTE)),
    slowness: 60,
    sites: [{ url: 'https://slow.example', allocated: 24 }],
    files: [],
    steps: 0,
  },
]);

/** For each of the three business documents. */
export const WRITING_SECONDS = 4;
const SECONDS = {
  created: 1,
  queued: 2,
  starting: 2,
  preparing: 4,
  collect: 12,
  publish: 8,
  synthesize: 3 * WRITING_SECONDS,
};
const STAGES = Object.entries(SECONDS) as [stage: KbTaskStage, seconds: number][];
const endOf = (stage: KbTaskStage): number =>
  STAGES.slice(0, STAGES.findIndex(([name]) => name === stage) + 1).reduce((sum, [, last]) => sum + last, 0);

/** Due times in seconds: sources read, and pages published. */
export const READ_AT = endOf('collect');
export const PUBLISHED_AT = endOf('publish');

export const timeOf = ({ started_at, slowness }: KbBuild, seconds: number): number =>
  started_at + seconds * slowness * SECOND;

/** The stage at a time, and how much of it has passed, from 0 to 1. */
export function stageAt(
  { started_at, slowness }: KbBuild,
  now: number,
): { stage: KbTaskStage; passed: number } {
  let remaining = (now - started_at) / SECOND / slowness;
  for (const [stage, seconds] of STAGES) {
    if (remaining < seconds) return { stage, passed: Math.max(0, remaining) / seconds };
    remaining -= seconds;
  }
  return { stage: 'synthesize', passed: 1 };
}
